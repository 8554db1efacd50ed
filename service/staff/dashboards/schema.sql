-- What people answered when they were asked how they like Kivora.
CREATE TABLE IF NOT EXISTS survey (
  survey_id TEXT PRIMARY KEY,
  survey_type TEXT NOT NULL CHECK (survey_type IN ('satisfaction', 'nps')),
  person_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  user_role TEXT NOT NULL CHECK (user_role IN ('teacher', 'parent', 'org_admin')),
  -- The first question, or one of those that come again and again.
  is_initial INTEGER NOT NULL,
  score REAL NOT NULL,
  comment TEXT NOT NULL DEFAULT '',
  -- How long they had been with Kivora.
  days INTEGER NOT NULL,
  response_date REAL NOT NULL
);
CREATE INDEX IF NOT EXISTS survey_person ON survey (person_id);
CREATE INDEX IF NOT EXISTS survey_date ON survey (survey_type, response_date);

-- What only Kivora's staff know of a school. Its own settings are read by its teachers.
CREATE TABLE IF NOT EXISTS org_note (
  org_id TEXT PRIMARY KEY REFERENCES org ON DELETE CASCADE,
  is_high_value INTEGER NOT NULL DEFAULT 0,
  internal_note TEXT NOT NULL DEFAULT '',
  -- What those who look after customers call it.
  salesforce_id TEXT
);
