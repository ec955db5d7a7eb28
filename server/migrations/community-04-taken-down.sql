-- It was published until a report took it down: whoever paid for the post keeps it.
ALTER TABLE post_versions ADD COLUMN is_taken_down INTEGER NOT NULL DEFAULT 0;
