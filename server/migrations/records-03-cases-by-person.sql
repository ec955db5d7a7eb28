-- Whose case it is, without reading the case: `personOfCase` in related-cases.ts says it in the same words.
CREATE INDEX cases_by_person ON cases (user_id, saved_at,
  iif(json_valid(base_data), trim(coalesce(base_data ->> 'name', base_data ->> 'subject')), NULL));
