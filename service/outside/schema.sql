-- What the played outside services have given out: codes of a sign-in, and codes on a television's screen.
CREATE TABLE IF NOT EXISTS outside_code (
  code TEXT PRIMARY KEY,
  provider TEXT NOT NULL,
  account TEXT,
  expire_date REAL NOT NULL
);

-- What teachers have added to the courses of the played learning platform.
CREATE TABLE IF NOT EXISTS outside_lms_assignment (
  assignment_id INTEGER PRIMARY KEY,
  course_id TEXT NOT NULL,
  title TEXT NOT NULL,
  prompt_id TEXT NOT NULL
);
