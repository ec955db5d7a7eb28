-- A few signs by which others tell people without a name apart. Made when somebody first needs them.
ALTER TABLE users ADD COLUMN sign TEXT;
CREATE UNIQUE INDEX users_by_sign ON users (sign);
