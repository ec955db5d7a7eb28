-- By a random number a device remembers of which start it has heard: of one that isn't here the server was put back since.
ALTER TABLE server_starts ADD COLUMN run INTEGER NOT NULL DEFAULT 0;
