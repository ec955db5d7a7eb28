-- For the list of the hottest posts, which counts one period of them.
CREATE INDEX likes_by_time ON likes (type, created_at, item_id);
CREATE INDEX views_by_day ON views (type, day, item_id);
