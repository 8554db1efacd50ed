CREATE TABLE IF NOT EXISTS consent (
  person_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  consent TEXT NOT NULL,
  give_date REAL NOT NULL,
  PRIMARY KEY (person_id, consent)
);

-- The second factor of a sign-in. Secrets of authenticator apps are sealed.
CREATE TABLE IF NOT EXISTS two_factor (
  person_id TEXT PRIMARY KEY REFERENCES person ON DELETE CASCADE,
  app_secret TEXT,
  -- Shown as a QR code, but not yet confirmed with a code.
  offered_app_secret TEXT,
  -- The time step of the last code that signed in: no code does so twice.
  last_app_step INTEGER NOT NULL DEFAULT 0,
  is_email_enabled INTEGER NOT NULL DEFAULT 0
);

-- The code that was mailed last.
CREATE TABLE IF NOT EXISTS mailed_code (
  person_id TEXT PRIMARY KEY REFERENCES person ON DELETE CASCADE,
  code_hash TEXT NOT NULL,
  expire_date REAL NOT NULL
);

-- What Kivora's staff give to people who have lost their second factor.
CREATE TABLE IF NOT EXISTS recovery_code (
  person_id TEXT PRIMARY KEY REFERENCES person ON DELETE CASCADE,
  code_hash TEXT NOT NULL,
  expire_date REAL NOT NULL
);

-- Links in mails. Each works once.
CREATE TABLE IF NOT EXISTS mailed_token (
  token_hash TEXT PRIMARY KEY,
  purpose TEXT NOT NULL,
  person_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  expire_date REAL NOT NULL
);
CREATE INDEX IF NOT EXISTS mailed_token_person ON mailed_token (person_id);

-- Teachers who invite teachers.
CREATE TABLE IF NOT EXISTS teacher_invite (
  invite_id TEXT PRIMARY KEY,
  external_id TEXT NOT NULL UNIQUE,
  inviter_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  email TEXT NOT NULL,
  first_name TEXT NOT NULL DEFAULT '',
  last_name TEXT NOT NULL DEFAULT '',
  click_count INTEGER NOT NULL DEFAULT 0,
  -- Who came of it.
  person_id TEXT REFERENCES person ON DELETE SET NULL,
  create_date REAL NOT NULL
);
CREATE INDEX IF NOT EXISTS teacher_invite_person ON teacher_invite (person_id) WHERE person_id IS NOT NULL;
CREATE INDEX IF NOT EXISTS teacher_invite_inviter ON teacher_invite (inviter_id);

CREATE TABLE IF NOT EXISTS ambassador_application (
  person_id TEXT PRIMARY KEY REFERENCES person ON DELETE CASCADE,
  role TEXT NOT NULL,
  answers TEXT NOT NULL,
  twitter_handle TEXT COLLATE NOCASE,
  qualifies INTEGER NOT NULL,
  create_date REAL NOT NULL
);

CREATE TABLE IF NOT EXISTS completed_course (
  person_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  course_id TEXT NOT NULL,
  complete_date REAL NOT NULL,
  PRIMARY KEY (person_id, course_id)
);

-- The mails that ask people to confirm their address, and what has become of them.
CREATE TABLE IF NOT EXISTS verification_mail (
  token_hash TEXT PRIMARY KEY,
  person_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  send_date REAL NOT NULL,
  click_date REAL,
  -- Teachers have then also said at which school they work.
  complete_date REAL
);
CREATE INDEX IF NOT EXISTS verification_mail_person ON verification_mail (person_id);

-- What the played outside services have given out: codes of a sign-in, and codes on a television's screen.
CREATE TABLE IF NOT EXISTS outside_code (
  code TEXT PRIMARY KEY,
  provider TEXT NOT NULL,
  account TEXT,
  expire_date REAL NOT NULL
);

-- Visits through the links of mails.
CREATE TABLE IF NOT EXISTS email_click (
  click_id INTEGER PRIMARY KEY,
  person_id TEXT,
  click_info TEXT NOT NULL,
  create_date REAL NOT NULL
);
