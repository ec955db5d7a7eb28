-- After the server was put back from a copy: the note's revision before that, as the device said that told of it again,
-- and the version to which this led. See `judgeLost` in note-store.ts.
ALTER TABLE notes ADD COLUMN told_revision INTEGER NOT NULL DEFAULT 0;
ALTER TABLE notes ADD COLUMN told_version INTEGER NOT NULL DEFAULT 0;
