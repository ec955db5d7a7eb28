-- Each start of the server, with the newest revision that any cast or note had by then. See revisions.ts.
CREATE TABLE server_starts (
  at INTEGER PRIMARY KEY,
  newest_revision INTEGER NOT NULL
);
