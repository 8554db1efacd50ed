CREATE TABLE IF NOT EXISTS session (
  session_id TEXT PRIMARY KEY,
  token_hash TEXT NOT NULL UNIQUE,
  person_id TEXT REFERENCES person ON DELETE CASCADE,
  -- The class whose device it is.
  class_id TEXT REFERENCES class ON DELETE CASCADE,
  -- The code_hash by which a student came at home: the session lasts as long as that code.
  home_code TEXT,
  -- Of a class's device: who gave the code by which it came, see given.ts.
  giver_id TEXT,
  method TEXT NOT NULL DEFAULT '',
  is_lti INTEGER NOT NULL DEFAULT 0,
  user_agent TEXT,
  ip_addresses TEXT NOT NULL DEFAULT '[]',
  create_date REAL NOT NULL,
  last_used REAL NOT NULL
);
CREATE INDEX IF NOT EXISTS session_class ON session (class_id) WHERE class_id IS NOT NULL;
CREATE INDEX IF NOT EXISTS session_person ON session (person_id);
-- Older databases name the class that gave the code.
UPDATE session SET class_id = NULL, home_code = (
  SELECT code_hash FROM home_code WHERE home_code.person_id = session.person_id
    ORDER BY class_id IS session.class_id DESC, create_date DESC LIMIT 1)
  WHERE method = 'home_learning' AND home_code IS NULL;
-- In older databases what somebody had given counted as long as the class's school knew them, also when they taught elsewhere.
CREATE TEMP VIEW colleague AS
  SELECT class_id, person_id FROM class JOIN person_role ON scope_id = org_id
  WHERE NOT EXISTS (SELECT 1 FROM class_teacher AS present
    WHERE present.class_id = class.class_id AND present.person_id = person_role.person_id);
UPDATE home_code SET giver_id = NULL WHERE (SELECT user_version FROM pragma_user_version) < 2
  AND EXISTS (SELECT 1 FROM colleague WHERE colleague.class_id = home_code.class_id AND person_id = giver_id);
UPDATE class_code SET giver_id = NULL WHERE (SELECT user_version FROM pragma_user_version) < 2
  AND EXISTS (SELECT 1 FROM colleague WHERE colleague.class_id = class_code.class_id AND person_id = giver_id);
UPDATE session SET giver_id = NULL WHERE (SELECT user_version FROM pragma_user_version) < 2
  AND EXISTS (SELECT 1 FROM colleague WHERE colleague.class_id = session.class_id AND person_id = giver_id);
UPDATE family_invite SET inviter_id = NULL WHERE (SELECT user_version FROM pragma_user_version) < 2
  AND EXISTS (SELECT 1 FROM colleague WHERE colleague.class_id = family_invite.class_id AND person_id = inviter_id);
DROP VIEW colleague;

-- When people were there last on each of their latest days. Sessions can't tell: they go when somebody signs out.
CREATE TABLE IF NOT EXISTS presence (
  person_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  -- Since 1970.
  day INTEGER NOT NULL,
  last_date REAL NOT NULL,
  PRIMARY KEY (person_id, day)
) WITHOUT ROWID;
-- Nothing asks for more than four weeks. The latest day always stays: without one, nobody has ever come in.
CREATE TRIGGER IF NOT EXISTS presence_new_day AFTER INSERT ON presence BEGIN
  DELETE FROM presence WHERE person_id = new.person_id AND day < new.day - 28;
END;
-- Those of databases from before this table.
INSERT INTO presence (person_id, day, last_date)
  SELECT person_id, CAST(last_used / 86400 AS INTEGER) AS day, max(last_used) FROM session
  WHERE person_id IS NOT NULL AND NOT EXISTS (SELECT 1 FROM presence) GROUP BY person_id, day;

-- Failed guesses at passwords and codes, see slow_down.ts.
CREATE TABLE IF NOT EXISTS failure (
  subject TEXT PRIMARY KEY,
  count INTEGER NOT NULL,
  last_date REAL NOT NULL
);
CREATE INDEX IF NOT EXISTS failure_date ON failure (last_date);

-- Long work that a page asks about until it has ended.
CREATE TABLE IF NOT EXISTS task (
  task_info_id TEXT PRIMARY KEY,
  person_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  status TEXT NOT NULL,
  task_mode TEXT,
  param TEXT NOT NULL DEFAULT '{}',
  result TEXT,
  polling_interval REAL NOT NULL,
  create_date REAL NOT NULL,
  -- Goes on after a restart: the name of its kind, see tasks.ts.
  kind TEXT,
  -- The school whose administrators see that it waits for one of them.
  org_id TEXT REFERENCES org ON DELETE CASCADE,
  -- From 0 to 1, of work that knows how far it is.
  progress REAL
);
CREATE INDEX IF NOT EXISTS task_person ON task (person_id);
CREATE INDEX IF NOT EXISTS task_org ON task (org_id) WHERE org_id IS NOT NULL;

-- What people look at before they decide, as JSON in pieces: that of a large school is megabytes.
CREATE TABLE IF NOT EXISTS task_artifact (
  piece_id INTEGER PRIMARY KEY,
  task_info_id TEXT NOT NULL REFERENCES task ON DELETE CASCADE,
  json TEXT NOT NULL
);
CREATE INDEX IF NOT EXISTS task_artifact_task ON task_artifact (task_info_id);

-- Where the phone app wants its notifications.
CREATE TABLE IF NOT EXISTS push_token (
  token TEXT NOT NULL,
  person_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  kind TEXT NOT NULL,
  PRIMARY KEY (token, person_id)
);
CREATE INDEX IF NOT EXISTS push_token_person ON push_token (person_id);

-- The latest reports of the pages' loggers.
CREATE TABLE IF NOT EXISTS client_log (
  log_id INTEGER PRIMARY KEY,
  person_id TEXT,
  level TEXT NOT NULL,
  message TEXT NOT NULL,
  details TEXT NOT NULL,
  create_date REAL NOT NULL
);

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
-- Older databases know only by these which classes have been moved to their school.
UPDATE class SET move_date = (
    SELECT max(staff_deed.create_date) FROM staff_deed WHERE subject_id = class_id AND deed LIKE 'moved from %')
  WHERE move_date IS NULL AND class_id IN (SELECT subject_id FROM staff_deed WHERE deed LIKE 'moved from %');
