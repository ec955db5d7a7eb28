-- Numbers of deleted accounts. Other phones may still have something under them, which no new account shall get.
CREATE TABLE former_users (id INTEGER PRIMARY KEY);
