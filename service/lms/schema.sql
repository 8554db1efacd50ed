-- The learning platforms of districts: an instance by its address, with the id by which it knows Kivora.
CREATE TABLE IF NOT EXISTS lms_registration (
  issuer TEXT NOT NULL,
  client_id TEXT NOT NULL,
  district_id TEXT NOT NULL REFERENCES district ON DELETE CASCADE,
  create_date REAL NOT NULL,
  PRIMARY KEY (issuer, client_id)
);
CREATE INDEX IF NOT EXISTS lms_registration_district ON lms_registration (district_id, create_date);

-- Districts that have asked for the document with which a platform learns to know Kivora.
CREATE TABLE IF NOT EXISTS lms_config (
  district_id TEXT PRIMARY KEY REFERENCES district ON DELETE CASCADE,
  create_date REAL NOT NULL
);

-- What signs messages between a platform and Kivora; the private keys are sealed.
CREATE TABLE IF NOT EXISTS lms_key (
  name TEXT PRIMARY KEY,
  private_key TEXT NOT NULL
);

-- Who somebody is at Kivora, by what their platform calls them.
CREATE TABLE IF NOT EXISTS lms_user (
  issuer TEXT NOT NULL,
  subject TEXT NOT NULL,
  person_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  -- The code_hash by which a student came when they said so: it opens their account as long as that does.
  home_code TEXT,
  PRIMARY KEY (issuer, subject)
);
CREATE UNIQUE INDEX IF NOT EXISTS lms_user_person ON lms_user (person_id, issuer);

CREATE TABLE IF NOT EXISTS lms_launch (
  launch_id TEXT PRIMARY KEY,
  issuer TEXT NOT NULL,
  client_id TEXT NOT NULL,
  district_id TEXT NOT NULL REFERENCES district ON DELETE CASCADE,
  -- The message that began it: it counts once.
  message_id TEXT NOT NULL,
  -- 1 where Kivora can't tell whose account it is.
  needs_sign_in INTEGER NOT NULL DEFAULT 0,
  subject TEXT NOT NULL,
  -- "teacher" or "student"; nothing where the platform names both or neither.
  role TEXT,
  course_id TEXT NOT NULL,
  course_name TEXT NOT NULL,
  user_name TEXT NOT NULL DEFAULT '',
  -- Once it is known who came.
  person_id TEXT REFERENCES person ON DELETE CASCADE,
  deployment_id TEXT NOT NULL,
  -- Where a chosen activity is handed back, and what the platform wants to hear again then.
  return_url TEXT,
  return_data TEXT,
  create_date REAL NOT NULL
);
CREATE INDEX IF NOT EXISTS lms_launch_person ON lms_launch (person_id) WHERE person_id IS NOT NULL;
CREATE INDEX IF NOT EXISTS lms_launch_district ON lms_launch (district_id);
CREATE UNIQUE INDEX IF NOT EXISTS lms_launch_message ON lms_launch (issuer, message_id);
CREATE INDEX IF NOT EXISTS lms_launch_date ON lms_launch (create_date);

-- The class that belongs to a course of a platform.
CREATE TABLE IF NOT EXISTS lms_course (
  issuer TEXT NOT NULL,
  course_id TEXT NOT NULL,
  class_id TEXT NOT NULL REFERENCES class ON DELETE CASCADE,
  PRIMARY KEY (issuer, course_id)
);
CREATE INDEX IF NOT EXISTS lms_course_class ON lms_course (class_id);

-- Activities of classes that were assigned in a platform.
CREATE TABLE IF NOT EXISTS lms_assignment (
  prompt_id TEXT PRIMARY KEY REFERENCES activity ON DELETE CASCADE,
  launch_id TEXT NOT NULL,
  -- What the teacher chose.
  source_id TEXT NOT NULL,
  -- Students find it in the platform alone.
  is_hidden INTEGER NOT NULL DEFAULT 0
);
CREATE UNIQUE INDEX IF NOT EXISTS lms_assignment_launch ON lms_assignment (launch_id, source_id);
CREATE INDEX IF NOT EXISTS lms_assignment_hidden ON lms_assignment (prompt_id) WHERE is_hidden = 1;
