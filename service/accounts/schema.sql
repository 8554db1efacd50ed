CREATE TABLE IF NOT EXISTS consent (
  person_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  consent TEXT NOT NULL,
  give_date REAL NOT NULL,
  PRIMARY KEY (person_id, consent)
);

-- How students in a school's archive came in before a teacher elsewhere gave them something else.
CREATE TABLE IF NOT EXISTS former_way_in (
  person_id TEXT PRIMARY KEY REFERENCES person ON DELETE CASCADE,
  email TEXT COLLATE NOCASE,
  password_hash TEXT
);
CREATE INDEX IF NOT EXISTS former_way_in_email ON former_way_in (email) WHERE email IS NOT NULL;
-- The addresses by which schools know their students, also when others have replaced them meanwhile.
CREATE VIEW IF NOT EXISTS known_address AS
  SELECT person_id, email, 0 AS is_present FROM former_way_in WHERE email IS NOT NULL
  UNION ALL SELECT person_id, email, 1 FROM person WHERE email IS NOT NULL;
-- Theirs again once the school takes them back. All that may have let others in meanwhile ends.
CREATE TRIGGER IF NOT EXISTS former_way_in_returned AFTER UPDATE OF archive_date ON org_student
WHEN new.archive_date IS NULL AND old.archive_date IS NOT NULL AND EXISTS (SELECT 1 FROM former_way_in WHERE person_id = new.person_id) BEGIN
  UPDATE person SET email_verified = 0, password_hash = former.password_hash, email = CASE
    WHEN NOT EXISTS (SELECT 1 FROM person WHERE email = former.email AND person_id != new.person_id) THEN former.email END
    FROM former_way_in AS former WHERE former.person_id = new.person_id AND person.person_id = new.person_id;
  DELETE FROM session WHERE person_id = new.person_id;
  DELETE FROM two_factor WHERE person_id = new.person_id;
  DELETE FROM mailed_token WHERE person_id = new.person_id;
  DELETE FROM lms_user WHERE person_id = new.person_id;
  DELETE FROM outside_id WHERE owner_id = new.person_id AND provider = 'google';
  DELETE FROM former_way_in WHERE person_id = new.person_id;
END;
-- Who comes to another school keeps what they have: the former one may still know how they came in there.
CREATE TRIGGER IF NOT EXISTS former_way_in_forgotten AFTER INSERT ON org_student BEGIN
  DELETE FROM former_way_in WHERE person_id = new.person_id;
END;
-- Whom others have let in meanwhile waits for a teacher of the school.
CREATE TRIGGER IF NOT EXISTS family_of_returned AFTER UPDATE OF archive_date ON org_student
WHEN new.archive_date IS NULL AND old.archive_date IS NOT NULL
  AND NOT EXISTS (SELECT 1 FROM org_student WHERE person_id = new.person_id AND org_id != new.org_id AND archive_date IS NULL)
BEGIN
  UPDATE family SET approved = 0 WHERE child_id = new.person_id AND create_date > old.archive_date;
END;

-- Google accounts that let somebody in until their address changed. Whoever comes with one again hears so.
CREATE TABLE IF NOT EXISTS former_google (
  outside_id TEXT PRIMARY KEY,
  person_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE
);
CREATE INDEX IF NOT EXISTS former_google_person ON former_google (person_id);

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
