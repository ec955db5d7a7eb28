-- Each question asks whether another one is under way, and how many were answered. Without this the database walks through the
-- whole text of every earlier one.
CREATE INDEX note_ai_tasks_by_status ON note_ai_tasks (user_id, status, note_id, id);
