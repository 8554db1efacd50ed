CREATE TABLE IF NOT EXISTS district (
  district_id TEXT PRIMARY KEY,
  name TEXT NOT NULL,
  settings TEXT NOT NULL DEFAULT '{}',
  create_date REAL NOT NULL
);

CREATE TABLE IF NOT EXISTS org (
  org_id TEXT PRIMARY KEY,
  district_id TEXT REFERENCES district ON DELETE SET NULL,
  name TEXT NOT NULL,
  settings TEXT NOT NULL DEFAULT '{}',
  create_date REAL NOT NULL
);

-- Everybody: teachers, students, family members, administrators and Kivora's own staff.
CREATE TABLE IF NOT EXISTS person (
  person_id TEXT PRIMARY KEY,
  email TEXT UNIQUE COLLATE NOCASE,
  password_hash TEXT,
  first_name TEXT NOT NULL DEFAULT '',
  last_name TEXT NOT NULL DEFAULT '',
  display_name TEXT NOT NULL,
  profile_photo_url TEXT,
  language TEXT NOT NULL DEFAULT 'en',
  settings TEXT NOT NULL DEFAULT '{}',
  create_date REAL NOT NULL
);

-- What a person is beyond the classes and children they have: "org_admin" of a school, "district_admin"
-- of a district, "admin" and "support" of Kivora's staff.
CREATE TABLE IF NOT EXISTS person_role (
  person_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  role TEXT NOT NULL,
  scope_id TEXT NOT NULL DEFAULT '',
  PRIMARY KEY (person_id, role, scope_id)
);

CREATE TABLE IF NOT EXISTS class (
  class_id TEXT PRIMARY KEY,
  org_id TEXT REFERENCES org ON DELETE SET NULL,
  class_name TEXT NOT NULL,
  settings TEXT NOT NULL DEFAULT '{}',
  archive_date REAL,
  create_date REAL NOT NULL
);

-- Former members keep their row: their work stays, their rights end.
CREATE TABLE IF NOT EXISTS class_member (
  class_id TEXT NOT NULL REFERENCES class ON DELETE CASCADE,
  person_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  role TEXT NOT NULL CHECK (role IN ('teacher', 'student')),
  join_date REAL NOT NULL,
  leave_date REAL,
  PRIMARY KEY (class_id, person_id)
);
CREATE INDEX IF NOT EXISTS class_member_person ON class_member (person_id);

CREATE TABLE IF NOT EXISTS family (
  parent_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  child_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  approved INTEGER NOT NULL DEFAULT 1,
  create_date REAL NOT NULL,
  PRIMARY KEY (parent_id, child_id)
);
CREATE INDEX IF NOT EXISTS family_child ON family (child_id);

-- Codes that sign students in or let them join. Without an expiry they hold until they are replaced.
CREATE TABLE IF NOT EXISTS class_code (
  code TEXT PRIMARY KEY COLLATE NOCASE,
  class_id TEXT NOT NULL REFERENCES class ON DELETE CASCADE,
  kind TEXT NOT NULL,
  expire_date REAL
);
