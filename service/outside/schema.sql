-- What the played outside services have given out: codes of a sign-in, and codes on a television's screen.
CREATE TABLE IF NOT EXISTS outside_code (
  code TEXT PRIMARY KEY,
  provider TEXT NOT NULL,
  account TEXT,
  expire_date REAL NOT NULL
);
