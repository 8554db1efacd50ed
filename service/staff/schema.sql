-- What Kivora's staff have done for others: who, whom, what and when.
CREATE TABLE IF NOT EXISTS staff_deed (
  deed_id INTEGER PRIMARY KEY,
  staff_id TEXT NOT NULL,
  -- A person, class, school or district, which may be gone by now.
  subject_id TEXT NOT NULL,
  deed TEXT NOT NULL,
  create_date REAL NOT NULL
);
CREATE INDEX IF NOT EXISTS staff_deed_subject ON staff_deed (subject_id);
