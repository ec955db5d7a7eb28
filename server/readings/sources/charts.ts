export const select = `SELECT CAST(id AS TEXT) AS id, pan_type, question, '' AS told, pan_data, response, created_at
  FROM ai_readings WHERE user_id = @userId AND status = 'success'`
