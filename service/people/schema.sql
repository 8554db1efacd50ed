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
CREATE INDEX IF NOT EXISTS org_district ON org (district_id);

-- The directory of all schools, with or without an account at Kivora.
CREATE TABLE IF NOT EXISTS school_record (
  school_record_id TEXT PRIMARY KEY,
  org_id TEXT REFERENCES org ON DELETE SET NULL,
  name TEXT NOT NULL,
  street TEXT,
  city TEXT,
  state TEXT,
  zip TEXT,
  -- As a code, and so is the state where we know those of the country.
  country TEXT NOT NULL,
  -- The school to which this one belongs.
  parent_id TEXT,
  external_id TEXT,
  national_id TEXT,
  website TEXT,
  is_closed INTEGER NOT NULL DEFAULT 0,
  create_date REAL,
  -- Made by Kivora's staff to try things out.
  is_test INTEGER NOT NULL DEFAULT 0
);
CREATE INDEX IF NOT EXISTS school_record_org ON school_record (org_id);
-- What people type of a school, for searches.
CREATE INDEX IF NOT EXISTS school_record_text ON school_record (
  folded(name || ' ' || coalesce(city, '') || ' ' || coalesce(state, '') || ' ' || country), school_record_id
);

-- Everybody: teachers, students, family members, administrators and Kivora's own staff.
CREATE TABLE IF NOT EXISTS person (
  person_id TEXT PRIMARY KEY,
  email TEXT UNIQUE COLLATE NOCASE,
  email_verified INTEGER NOT NULL DEFAULT 0,
  password_hash TEXT,
  first_name TEXT NOT NULL DEFAULT '',
  last_name TEXT NOT NULL DEFAULT '',
  display_name TEXT NOT NULL,
  -- An icon's name, or the address of an uploaded picture.
  photo TEXT,
  mobile_number TEXT,
  -- "clever" or "classlink" for people from a roster.
  account_type TEXT,
  -- The school's own number of a student.
  org_person_id TEXT COLLATE NOCASE,
  is_sample INTEGER NOT NULL DEFAULT 0,
  school_record_id TEXT REFERENCES school_record ON DELETE SET NULL,
  language TEXT NOT NULL DEFAULT 'en',
  -- Where they signed in last, by its code.
  last_seen_country TEXT,
  settings TEXT NOT NULL DEFAULT '{}',
  create_date REAL NOT NULL
);
-- A search for schools counts the teachers of each.
CREATE INDEX IF NOT EXISTS person_school_record ON person (school_record_id);
CREATE INDEX IF NOT EXISTS person_photo ON person (photo);
-- Icons have no extension, and stay.
CREATE TRIGGER IF NOT EXISTS person_photo_replaced AFTER UPDATE OF photo ON person
WHEN old.photo LIKE '%.%' AND new.photo IS NOT old.photo BEGIN
  INSERT INTO unused_file (name) VALUES (old.photo) ON CONFLICT DO UPDATE SET remove_date = 0;
END;
CREATE TRIGGER IF NOT EXISTS person_photo_removed AFTER DELETE ON person WHEN old.photo LIKE '%.%' BEGIN
  INSERT INTO unused_file (name) VALUES (old.photo) ON CONFLICT DO UPDATE SET remove_date = 0;
END;
CREATE INDEX IF NOT EXISTS person_org_person_id ON person (org_person_id) WHERE org_person_id IS NOT NULL;

-- Accounts that have become part of another one: links to them lead there.
CREATE TABLE IF NOT EXISTS merged_person (
  former_id TEXT PRIMARY KEY,
  person_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE
);
CREATE INDEX IF NOT EXISTS merged_person_person ON merged_person (person_id);

-- What a person is beyond the classes and children they have: "teacher" at a school or (with an empty scope)
-- on their own, "parent" without a child, "org_admin" of a school, "district_admin" of a district,
-- "admin", "superuser", "admin_manager" and "support" of Kivora's staff.
CREATE TABLE IF NOT EXISTS person_role (
  person_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  role TEXT NOT NULL,
  scope_id TEXT NOT NULL DEFAULT '',
  -- When an administrator came by an invitation.
  join_date REAL,
  PRIMARY KEY (person_id, role, scope_id)
);
CREATE INDEX IF NOT EXISTS person_role_scope ON person_role (scope_id, role);
-- What people are stays with their account when a place ends: they land on a home of their own, and can come back. Whoever
-- is something else, too, administers nothing any more.
CREATE TRIGGER IF NOT EXISTS person_role_ended AFTER DELETE ON person_role
WHEN old.scope_id != '' AND EXISTS (SELECT 1 FROM person WHERE person_id = old.person_id) BEGIN
  INSERT INTO person_role (person_id, role) SELECT old.person_id, old.role
    WHERE old.role = 'teacher' OR NOT EXISTS (SELECT 1 FROM account_role WHERE person_id = old.person_id)
    ON CONFLICT DO NOTHING;
END;

CREATE TABLE IF NOT EXISTS class (
  class_id TEXT PRIMARY KEY,
  org_id TEXT REFERENCES org ON DELETE SET NULL,
  class_name TEXT NOT NULL,
  settings TEXT NOT NULL DEFAULT '{}',
  archive_date REAL,
  create_date REAL NOT NULL,
  -- The course it was imported from. Co-teachers may each have a class for the same one.
  google_course_id TEXT,
  -- When Kivora's staff have moved it to its school, with teachers who may be on no list there.
  move_date REAL
);
CREATE INDEX IF NOT EXISTS class_org ON class (org_id);
CREATE INDEX IF NOT EXISTS class_icon ON class (json_extract(settings, '$.icon'));
CREATE TRIGGER IF NOT EXISTS class_icon_replaced AFTER UPDATE OF settings ON class
WHEN json_extract(old.settings, '$.icon') LIKE '%.%'
  AND json_extract(new.settings, '$.icon') IS NOT json_extract(old.settings, '$.icon') BEGIN
  INSERT INTO unused_file (name) VALUES (json_extract(old.settings, '$.icon')) ON CONFLICT DO UPDATE SET remove_date = 0;
END;
CREATE TRIGGER IF NOT EXISTS class_icon_removed AFTER DELETE ON class
WHEN json_extract(old.settings, '$.icon') LIKE '%.%' BEGIN
  INSERT INTO unused_file (name) VALUES (json_extract(old.settings, '$.icon')) ON CONFLICT DO UPDATE SET remove_date = 0;
END;

-- Former members keep their row: their work stays, their rights end.
CREATE TABLE IF NOT EXISTS class_member (
  class_id TEXT NOT NULL REFERENCES class ON DELETE CASCADE,
  person_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  role TEXT NOT NULL CHECK (role IN ('teacher', 'student')),
  join_date REAL NOT NULL,
  leave_date REAL,
  -- The same for teachers whom others have shut out: what they had given ended with their place.
  shut_out_date REAL,
  -- 1 for students whom only a list has brought, which may be made up, while somebody else looked after them, and for
  -- administrators who have taken over from the last teacher.
  is_guest INTEGER,
  PRIMARY KEY (class_id, person_id)
);
CREATE INDEX IF NOT EXISTS class_member_person ON class_member (person_id);
-- Holds all that the views below tell of a class: its few teachers are found without a look at its students.
CREATE INDEX IF NOT EXISTS class_member_present ON class_member (class_id, role, join_date, person_id)
  WHERE leave_date IS NULL;

-- Who belongs to a class now. Whatever tells people's rights reads these: a former member has none.
CREATE VIEW IF NOT EXISTS present_member AS
  SELECT class_id, person_id, role, join_date FROM class_member WHERE leave_date IS NULL;
CREATE VIEW IF NOT EXISTS class_student AS
  SELECT class_id, person_id, join_date FROM class_member WHERE role = 'student' AND leave_date IS NULL;
CREATE VIEW IF NOT EXISTS class_teacher AS
  SELECT class_id, person_id, join_date FROM class_member WHERE role = 'teacher' AND leave_date IS NULL;

-- Those of its teachers whom somebody has let in: they have nothing to do with its school.
CREATE VIEW IF NOT EXISTS class_helper AS
  SELECT class_id, person_id FROM class_teacher JOIN class USING (class_id) LEFT JOIN org USING (org_id)
  WHERE NOT EXISTS (SELECT 1 FROM person_role AS held WHERE held.person_id = class_teacher.person_id
    AND (held.scope_id IN (class.org_id, district_id) OR held.role = 'admin'));
-- Those of a school's class: of the school they see that class alone. Who has come there with it was invited by nobody.
CREATE VIEW IF NOT EXISTS invited_teacher AS
  SELECT class_id, person_id FROM class_helper JOIN class_teacher USING (class_id, person_id) JOIN class USING (class_id)
  WHERE org_id IS NOT NULL AND ifnull(join_date > move_date, 1);
-- What a teacher has given to let others in, see given.ts, is the class's once they leave it, whichever way they go: its
-- students and next teachers live by that.
CREATE TRIGGER IF NOT EXISTS teacher_left AFTER UPDATE OF leave_date ON class_member
WHEN old.role = 'teacher' AND old.leave_date IS NULL
  AND new.leave_date IS NOT NULL AND new.shut_out_date IS NOT new.leave_date BEGIN
  UPDATE home_code SET giver_id = NULL WHERE class_id = old.class_id AND giver_id = old.person_id;
  UPDATE class_code SET giver_id = NULL WHERE class_id = old.class_id AND giver_id = old.person_id;
  UPDATE session SET giver_id = NULL WHERE class_id = old.class_id AND giver_id = old.person_id;
  UPDATE family_invite SET inviter_id = NULL WHERE class_id = old.class_id AND inviter_id = old.person_id;
END;
-- Older databases don't say who has taken over: whoever came the moment that somebody left.
UPDATE class_member SET is_guest = 1
  WHERE (SELECT user_version FROM pragma_user_version) = 0 AND role = 'teacher'
    AND person_id IN (SELECT person_id FROM person_role WHERE role = 'org_admin')
    AND EXISTS (SELECT 1 FROM class_member AS former WHERE former.class_id = class_member.class_id
      AND former.role = 'teacher' AND class_member.join_date - former.leave_date BETWEEN 0 AND 1);

-- The students whom a school knows, also those who are in no class now.
CREATE TABLE IF NOT EXISTS org_student (
  org_id TEXT NOT NULL REFERENCES org ON DELETE CASCADE,
  person_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  -- The person's, so that a page of the list costs the same in a school of any size.
  display_name TEXT NOT NULL COLLATE NOCASE,
  archive_date REAL,
  -- Of whom nothing but a restored class has brought back: when they had come to the archive. They go back with that class.
  former_archive_date REAL,
  PRIMARY KEY (org_id, person_id)
);
CREATE INDEX IF NOT EXISTS org_student_order ON org_student (org_id, folded(display_name), person_id);
CREATE INDEX IF NOT EXISTS org_student_person ON org_student (person_id);
CREATE TRIGGER IF NOT EXISTS org_student_joined AFTER INSERT ON class_member
WHEN new.role = 'student' AND new.is_guest IS NOT 1 BEGIN
  INSERT INTO org_student (org_id, person_id, display_name)
    SELECT org_id, person_id, display_name FROM class JOIN person ON person_id = new.person_id
    WHERE class_id = new.class_id AND org_id IS NOT NULL AND NOT is_sample
    ON CONFLICT DO UPDATE SET archive_date = NULL;
END;
CREATE TRIGGER IF NOT EXISTS org_student_renamed AFTER UPDATE OF display_name ON person BEGIN
  UPDATE org_student SET display_name = new.display_name WHERE person_id = new.person_id;
END;
-- Whoever is at the school again, however they came, has their ended classes again, and the family what was posted there.
-- They had left them with the date of the archive: see archiving.ts, which also takes them back to classes that go on.
CREATE TRIGGER IF NOT EXISTS org_student_returned AFTER UPDATE OF archive_date ON org_student
WHEN old.archive_date IS NOT NULL AND new.archive_date IS NULL BEGIN
  UPDATE class_member SET leave_date = NULL
    WHERE person_id = new.person_id AND role = 'student' AND leave_date = old.archive_date
      AND EXISTS (SELECT 1 FROM class WHERE class.class_id = class_member.class_id
        AND org_id = new.org_id AND archive_date IS NOT NULL);
END;
-- Whatever else archives them or brings them to the school holds from then on.
CREATE TRIGGER IF NOT EXISTS org_student_settled AFTER UPDATE OF archive_date ON org_student
WHEN old.former_archive_date IS NOT NULL BEGIN
  UPDATE org_student SET former_archive_date = NULL WHERE org_id = new.org_id AND person_id = new.person_id;
END;
-- Those of databases from before this table.
INSERT INTO org_student (org_id, person_id, display_name)
  SELECT DISTINCT org_id, person_id, display_name
  FROM class_member JOIN class USING (class_id) JOIN person USING (person_id)
  WHERE role = 'student' AND org_id IS NOT NULL AND NOT is_sample
    AND NOT EXISTS (SELECT 1 FROM org_student);

-- When students came to the classes of schools. Who has come to another one has left the former.
CREATE VIEW IF NOT EXISTS school_entry AS
  SELECT person_id, org_id, join_date FROM class_member JOIN class USING (class_id)
  WHERE role = 'student' AND org_id IS NOT NULL;
-- The classes through which teachers look after a student: all of theirs, but the ended ones of a former school. Anybody can
-- make a class outside of schools, though, and hand out its code. Whom a school listed when they came there is looked after
-- by it only if all of its teachers are the school's.
CREATE VIEW IF NOT EXISTS home_class AS
  SELECT class_id, person_id FROM class_member AS own JOIN class USING (class_id)
  WHERE role = 'student' AND leave_date IS NULL AND CASE
    WHEN org_id IS NULL THEN is_guest IS NOT 1 AND NOT EXISTS (
      SELECT 1 FROM org_student AS school LEFT JOIN class_teacher AS teacher ON teacher.class_id = own.class_id
      WHERE school.person_id = own.person_id AND ifnull(school.archive_date, 9e99) > own.join_date
        AND NOT EXISTS (
          SELECT 1 FROM person_role WHERE person_id = teacher.person_id AND scope_id = school.org_id))
    ELSE NOT EXISTS (
      SELECT 1 FROM school_entry AS next WHERE next.person_id = own.person_id
        AND next.org_id != class.org_id AND next.join_date >= class.archive_date)
      AND NOT EXISTS (
        SELECT 1 FROM former_school WHERE former_school.org_id = class.org_id AND former_school.person_id = own.person_id)
      AND (is_guest IS NOT 1 OR EXISTS (
        SELECT 1 FROM org_student WHERE org_student.org_id = class.org_id AND org_student.person_id = own.person_id)) END;
-- Those that have a student in their archive whom another school lists, or has archived later. Which came first, the move
-- or the archive, makes no difference.
CREATE VIEW IF NOT EXISTS former_school AS
  SELECT org_id, person_id FROM org_student AS own
  WHERE archive_date IS NOT NULL AND EXISTS (
    SELECT 1 FROM org_student AS next WHERE next.person_id = own.person_id
      AND next.org_id != own.org_id AND ifnull(next.archive_date, 9e99) > own.archive_date);
-- The schools that look after a student: those that list them, and without any the last one.
CREATE VIEW IF NOT EXISTS home_school AS
  SELECT org_id, person_id, display_name, archive_date FROM org_student AS own
  WHERE archive_date IS NULL OR NOT EXISTS (
    SELECT 1 FROM former_school WHERE former_school.org_id = own.org_id AND former_school.person_id = own.person_id);
-- Whom a school shows: also those in its archive who had another school by then.
CREATE VIEW IF NOT EXISTS school_student AS
  SELECT org_id, person_id, display_name, archive_date FROM org_student AS own
  WHERE archive_date IS NULL OR NOT EXISTS (
    SELECT 1 FROM school_entry AS next WHERE next.person_id = own.person_id
      AND next.org_id != own.org_id AND next.join_date >= own.archive_date);

CREATE TABLE IF NOT EXISTS family (
  parent_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  child_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  -- 0 while the teacher has not let the family member in.
  approved INTEGER NOT NULL DEFAULT 1,
  create_date REAL NOT NULL,
  PRIMARY KEY (parent_id, child_id)
);
CREATE INDEX IF NOT EXISTS family_child ON family (child_id);
-- Who was taken out of a family comes back by a new invitation only: they may still hold an earlier one.
CREATE TABLE IF NOT EXISTS removed_family (
  -- Also once they have deleted that account.
  parent_id TEXT NOT NULL,
  child_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  remove_date REAL NOT NULL,
  PRIMARY KEY (parent_id, child_id)
);
CREATE INDEX IF NOT EXISTS removed_family_child ON removed_family (child_id);
-- The same for whoever was taken out of a class that they taught, or of a school that they administered.
CREATE TABLE IF NOT EXISTS removed_colleague (
  -- Of the class or the school.
  place_id TEXT NOT NULL,
  person_id TEXT NOT NULL,
  remove_date REAL NOT NULL,
  PRIMARY KEY (place_id, person_id)
);
-- The account of a student may have been taken for a family member's by mistake: it goes on being a student's alone. And a
-- teacher may just have tried an invitation.
CREATE TRIGGER IF NOT EXISTS family_ended AFTER DELETE ON family
WHEN EXISTS (SELECT 1 FROM person WHERE person_id = old.parent_id)
  AND NOT EXISTS (SELECT 1 FROM class_member WHERE person_id = old.parent_id AND role = 'student')
  AND NOT EXISTS (SELECT 1 FROM account_role WHERE person_id = old.parent_id) BEGIN
  INSERT INTO person_role (person_id, role) VALUES (old.parent_id, 'parent') ON CONFLICT DO NOTHING;
END;
-- Whoever comes in by a code or a link has answered the mails that invited them, too.
CREATE TRIGGER IF NOT EXISTS family_invited AFTER INSERT ON family WHEN new.approved = 1 BEGIN
  UPDATE family_invite SET status = 'existing_account_linked', family_member_id = new.parent_id
  WHERE student_id = new.child_id AND family_member_id IS NULL AND status != 'revoked'
    AND contact_key = (SELECT lower(email) FROM person WHERE person_id = new.parent_id);
END;
CREATE TRIGGER IF NOT EXISTS family_invited_and_let_in AFTER UPDATE OF approved ON family
WHEN new.approved = 1 AND old.approved = 0 BEGIN
  UPDATE family_invite SET status = 'existing_account_linked', family_member_id = new.parent_id
  WHERE student_id = new.child_id AND family_member_id IS NULL AND status != 'revoked'
    AND contact_key = (SELECT lower(email) FROM person WHERE person_id = new.parent_id);
END;
-- Those whom a teacher has let in.
CREATE VIEW IF NOT EXISTS connected_family AS
  SELECT parent_id, child_id, create_date FROM family WHERE approved = 1;
-- The classes whose journal a family reads: where their child is now, and where they were until their school archived them.
-- Who joins the family later doesn't get those. The class itself is only for families who have a child there now.
CREATE VIEW IF NOT EXISTS family_class AS
  SELECT parent_id, child_id, class_id, leave_date FROM connected_family JOIN class_member ON person_id = child_id
  WHERE role = 'student' AND (leave_date IS NULL OR leave_date > create_date AND EXISTS (
    SELECT 1 FROM org_student WHERE org_student.person_id = child_id AND archive_date = leave_date));

-- What people are, by what they belong to and by what stays with them.
CREATE VIEW IF NOT EXISTS account_role AS
  SELECT person_id, role FROM person_role
  UNION ALL SELECT person_id, role FROM present_member
  UNION ALL SELECT parent_id, 'parent' FROM family;
-- Older databases had forgotten what people were with their last child or school. Of a child whose class was deleted they
-- know no more, but no mail has brought them in.
INSERT INTO person_role (person_id, role)
  SELECT person_id, role FROM person CROSS JOIN (SELECT 'parent' AS role UNION SELECT 'org_admin')
  WHERE (SELECT user_version FROM pragma_user_version) = 0 AND email_verified
    AND NOT EXISTS (SELECT 1 FROM account_role WHERE account_role.person_id = person.person_id)
    AND NOT EXISTS (SELECT 1 FROM class_member WHERE class_member.person_id = person.person_id)
    AND NOT EXISTS (SELECT 1 FROM org_student WHERE org_student.person_id = person.person_id)
    AND (role = 'parent' OR NOT EXISTS (SELECT 1 FROM removed_family WHERE parent_id = person.person_id))
  ON CONFLICT DO NOTHING;

-- Invitations of family members, each for one student.
CREATE TABLE IF NOT EXISTS family_invite (
  family_invite_id TEXT PRIMARY KEY,
  -- The secret part of the mailed link. All who look after the student know the id.
  token TEXT UNIQUE,
  student_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  -- Where its teacher invited. Once the student has left that class, it may hold by another: see invitations.ts.
  class_id TEXT NOT NULL REFERENCES class ON DELETE CASCADE,
  -- The e-mail address or mobile number as the teacher typed it, and as it is compared.
  contact TEXT NOT NULL,
  contact_key TEXT NOT NULL,
  status TEXT NOT NULL,
  -- Who accepted it.
  family_member_id TEXT REFERENCES person ON DELETE SET NULL,
  -- A teacher of the class, or nobody: see given.ts.
  inviter_id TEXT,
  create_date REAL NOT NULL
);
-- In databases from before that the id was the secret.
UPDATE family_invite SET token = family_invite_id, family_invite_id = 'invite.' || lower(hex(randomblob(8)))
  WHERE token IS NULL;
CREATE INDEX IF NOT EXISTS family_invite_family_member ON family_invite (family_member_id) WHERE family_member_id IS NOT NULL;
CREATE INDEX IF NOT EXISTS family_invite_class ON family_invite (class_id);
CREATE INDEX IF NOT EXISTS family_invite_student ON family_invite (student_id);
CREATE INDEX IF NOT EXISTS family_invite_contact ON family_invite (contact_key);

CREATE TABLE IF NOT EXISTS student_group (
  person_group_id TEXT PRIMARY KEY,
  class_id TEXT NOT NULL REFERENCES class ON DELETE CASCADE,
  name TEXT NOT NULL,
  icon TEXT
);
CREATE INDEX IF NOT EXISTS student_group_class ON student_group (class_id);

CREATE TABLE IF NOT EXISTS student_group_member (
  person_group_id TEXT NOT NULL REFERENCES student_group ON DELETE CASCADE,
  person_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  PRIMARY KEY (person_group_id, person_id)
);
CREATE INDEX IF NOT EXISTS student_group_member_person ON student_group_member (person_id);
-- Those who are in the class now. Who has left it is in the group again once they are back.
CREATE VIEW IF NOT EXISTS group_student AS
  SELECT person_group_id, person_id, student_group_member.rowid AS place FROM student_group_member
  JOIN student_group USING (person_group_id) JOIN class_student USING (class_id, person_id);

-- The folders of a class journal.
CREATE TABLE IF NOT EXISTS class_tag (
  tag_id TEXT PRIMARY KEY,
  class_id TEXT NOT NULL REFERENCES class ON DELETE CASCADE,
  tag_name TEXT NOT NULL,
  tag_color TEXT NOT NULL,
  create_date REAL NOT NULL
);
CREATE INDEX IF NOT EXISTS class_tag_class ON class_tag (class_id);

-- Codes that let people in. Kinds and lifetimes: class_codes.ts. Without an expiry a code holds until it is replaced.
CREATE TABLE IF NOT EXISTS class_code (
  code TEXT PRIMARY KEY COLLATE NOCASE,
  class_id TEXT NOT NULL REFERENCES class ON DELETE CASCADE,
  kind TEXT NOT NULL,
  person_id TEXT REFERENCES person ON DELETE CASCADE,
  -- Of codes that let in at once: a teacher of the class, or nobody, see given.ts.
  giver_id TEXT,
  -- Names the picture of a QR code, so that its address doesn't tell the code.
  image_id TEXT UNIQUE,
  -- 0 until somebody has seen that picture: its address comes with the class itself, to each of its teachers.
  is_shown INTEGER NOT NULL DEFAULT 1,
  expire_date REAL
);
CREATE INDEX IF NOT EXISTS class_code_person ON class_code (person_id) WHERE person_id IS NOT NULL;
CREATE INDEX IF NOT EXISTS class_code_class ON class_code (class_id, kind);

-- What people, classes, schools and districts are called elsewhere: at "google", "clever" or "classlink".
CREATE TABLE IF NOT EXISTS outside_id (
  provider TEXT NOT NULL,
  outside_id TEXT NOT NULL,
  owner_id TEXT NOT NULL,
  PRIMARY KEY (provider, outside_id)
);
CREATE INDEX IF NOT EXISTS outside_id_owner ON outside_id (owner_id);
-- Where older databases keep the courses of classes.
UPDATE class SET google_course_id = outside_id
  FROM outside_id WHERE provider = 'google' AND owner_id = class_id AND google_course_id IS NULL;
-- They also took those for guests who had come by a join code.
UPDATE class_member SET is_guest = NULL
  WHERE is_guest = 1 AND role = 'student' AND class_id IN (SELECT class_id FROM class WHERE google_course_id IS NULL);

-- Students of Google courses who had an account already. They join the class with their next Google sign-in: a list that
-- a page sends must not put accounts under a teacher.
CREATE TABLE IF NOT EXISTS google_roster (
  email TEXT NOT NULL COLLATE NOCASE,
  class_id TEXT NOT NULL REFERENCES class ON DELETE CASCADE,
  PRIMARY KEY (email, class_id)
);
CREATE INDEX IF NOT EXISTS google_roster_class ON google_roster (class_id);

-- Feature flags that differ from the usual value: for everybody (empty scope), a district, school, class or person.
CREATE TABLE IF NOT EXISTS feature_flag (
  flag TEXT NOT NULL,
  scope_id TEXT NOT NULL DEFAULT '',
  value TEXT NOT NULL,
  -- Until then; without it for good.
  end_date REAL,
  PRIMARY KEY (flag, scope_id)
);

-- What children must not meet: in names, links and codes, and in messages. A word that staff have taken off keeps its
-- row, or it would be back with the next start.
CREATE TABLE IF NOT EXISTS blocked_word (
  list TEXT NOT NULL,
  -- In small letters.
  word TEXT NOT NULL,
  is_blocked INTEGER NOT NULL DEFAULT 1,
  PRIMARY KEY (list, word)
);
INSERT INTO blocked_word (list, word)
  SELECT list.column1, word.column1
  FROM (VALUES ('default_bad_words'), ('gc_bad_words')) AS list
  CROSS JOIN (
    VALUES ('stupid'), ('idiot'), ('dumb'), ('moron'), ('shut up'), ('hate you'), ('rude.test')) AS word
  WHERE true
  ON CONFLICT DO NOTHING;

-- First-use hints that a person has seen.
CREATE TABLE IF NOT EXISTS seen_hint (
  person_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  hint TEXT NOT NULL,
  PRIMARY KEY (person_id, hint)
);

-- Codes with which students sign in at home. They are printed once and kept as hashes only.
CREATE TABLE IF NOT EXISTS home_code (
  code_hash TEXT PRIMARY KEY,
  person_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  -- Where the student got it. It holds as long as that class, or its school, looks after them.
  class_id TEXT REFERENCES class ON DELETE CASCADE,
  -- A teacher of the class, or nobody: see given.ts.
  giver_id TEXT,
  create_date REAL NOT NULL
);
CREATE INDEX IF NOT EXISTS home_code_class ON home_code (class_id) WHERE class_id IS NOT NULL;
CREATE INDEX IF NOT EXISTS home_code_person ON home_code (person_id);
-- Older databases name everybody, also administrators, and who has handed over a class outside of schools.
CREATE TEMP VIEW named_giver AS
  SELECT class_id, person_id FROM class_member JOIN class USING (class_id)
  WHERE role = 'teacher' AND (org_id IS NOT NULL OR leave_date IS NULL) AND NOT EXISTS (
    SELECT 1 FROM org JOIN person_role AS held ON scope_id IN (org.org_id, district_id)
    WHERE org.org_id = class.org_id AND held.person_id = class_member.person_id AND held.role != 'teacher');
UPDATE home_code SET giver_id = NULL WHERE (SELECT user_version FROM pragma_user_version) = 0
  AND (class_id, giver_id) NOT IN (SELECT class_id, person_id FROM named_giver);
UPDATE family_invite SET inviter_id = NULL WHERE (SELECT user_version FROM pragma_user_version) = 0
  AND (class_id, inviter_id) NOT IN (SELECT class_id, person_id FROM named_giver);
DROP VIEW named_giver;
