-- The posts of the journals.
CREATE TABLE IF NOT EXISTS item (
  item_id TEXT PRIMARY KEY,
  -- Posts made for a message need no class.
  class_id TEXT REFERENCES class ON DELETE CASCADE,
  author_id TEXT REFERENCES person ON DELETE SET NULL,
  primary_item_type TEXT NOT NULL,
  approval_status INTEGER NOT NULL,
  create_date REAL NOT NULL,
  version INTEGER NOT NULL DEFAULT 1,
  -- The version that the last change of its content made, and the making or editing that it came from.
  content_version INTEGER NOT NULL DEFAULT 0,
  edit_id TEXT,
  -- 0 for what stands in no journal: copies that wait to be posted, and posts made for an activity or a message.
  is_listed INTEGER NOT NULL DEFAULT 1,
  attachment_target_type TEXT,
  -- In the folder that only teachers see.
  is_private INTEGER NOT NULL DEFAULT 0,
  -- 2 for what a student wants there: the public sees it once a teacher has approved that.
  is_on_blog INTEGER NOT NULL DEFAULT 0,
  is_pinned INTEGER NOT NULL DEFAULT 0,
  pin_date REAL,
  -- Made for every student of the class, and shown under its name.
  is_for_everyone INTEGER NOT NULL DEFAULT 0,
  in_response_to_prompt_id TEXT,
  share_token TEXT NOT NULL,
  text TEXT,
  num_pages INTEGER NOT NULL DEFAULT 1,
  has_sounds INTEGER NOT NULL DEFAULT 0,
  has_links INTEGER NOT NULL DEFAULT 0,
  has_videos INTEGER NOT NULL DEFAULT 0,
  -- The picture that stands for the post, with the size that the editor reported.
  image TEXT,
  image_width REAL,
  image_height REAL,
  -- The voice and the video of posts from before the editor had pages.
  audio TEXT,
  audio_duration REAL,
  video TEXT,
  video_duration REAL,
  -- JSON of {file, url, source_url, description, num_pages, pictures}.
  attachment TEXT,
  file_mime_type TEXT,
  questions TEXT,
  question_responses TEXT
);

-- What others than the teachers of its class may come to see.
CREATE VIEW IF NOT EXISTS shown_item AS
  SELECT * FROM item WHERE approval_status = 1 AND is_listed = 1 AND is_private = 0;
CREATE INDEX IF NOT EXISTS item_author ON item (author_id) WHERE author_id IS NOT NULL;
-- Holds all that a feed asks before it shows a post.
CREATE INDEX IF NOT EXISTS item_feed
  ON item (class_id, is_listed, is_pinned, create_date, item_id, approval_status, is_private);
-- What waits for a teacher: counted again and again.
CREATE INDEX IF NOT EXISTS item_waiting ON item (class_id) WHERE approval_status = 0 AND is_listed = 1;
CREATE INDEX IF NOT EXISTS item_wished ON item (class_id, approval_status) WHERE is_on_blog = 2 AND is_listed = 1;

-- What has arrived, by the names that pages gave it: they may have ended before they heard of it.
CREATE TABLE IF NOT EXISTS item_upload (
  upload_id TEXT PRIMARY KEY,
  item_id TEXT NOT NULL REFERENCES item ON DELETE CASCADE,
  -- The folders and skills that it chose, as JSON: a later try may leave them out.
  chosen TEXT NOT NULL DEFAULT '[]'
) WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS item_upload_item ON item_upload (item_id);

CREATE TABLE IF NOT EXISTS item_page (
  item_id TEXT NOT NULL REFERENCES item ON DELETE CASCADE,
  item_page_id TEXT NOT NULL,
  position INTEGER NOT NULL,
  link_ref_id TEXT,
  -- A student who answers an activity can't remove the page.
  must_stay INTEGER NOT NULL DEFAULT 0,
  image TEXT,
  image_width REAL,
  image_height REAL,
  caption TEXT,
  audio_caption TEXT,
  audio_caption_duration REAL,
  video TEXT,
  video_duration REAL,
  hotspots TEXT NOT NULL DEFAULT '[]',
  -- For who hears the page: what others see of its texts.
  words TEXT,
  -- Whether anything lies on a picture, and may cover part of it. Null until the page has been read.
  is_drawn_over INTEGER,
  -- Last, as it is large and feeds don't read it.
  canvas TEXT,
  PRIMARY KEY (item_id, item_page_id)
);
CREATE INDEX IF NOT EXISTS item_page_unread ON item_page (item_id) WHERE is_drawn_over IS NULL;

-- Every stored file that a post shows, for the post itself or for a comment or note on it.
CREATE TABLE IF NOT EXISTS item_file (
  item_id TEXT NOT NULL REFERENCES item ON DELETE CASCADE,
  held_by TEXT NOT NULL,
  name TEXT NOT NULL,
  PRIMARY KEY (item_id, held_by, name)
);
CREATE INDEX IF NOT EXISTS item_file_name ON item_file (name);

CREATE TRIGGER IF NOT EXISTS item_file_unused AFTER DELETE ON item_file BEGIN
  INSERT INTO unused_file (name) VALUES (old.name) ON CONFLICT DO UPDATE SET remove_date = 0;
END;

CREATE TABLE IF NOT EXISTS item_person (
  item_id TEXT NOT NULL REFERENCES item ON DELETE CASCADE,
  person_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  PRIMARY KEY (item_id, person_id)
);
CREATE INDEX IF NOT EXISTS item_person_person ON item_person (person_id, item_id);

-- Who is named on the class's blog: nobody who has left the class, until they come back. What everybody has shows the class.
CREATE VIEW IF NOT EXISTS blog_person AS
  SELECT item_id, item_person.person_id FROM item_person JOIN item USING (item_id)
  WHERE NOT is_for_everyone AND (
    EXISTS (SELECT 1 FROM class_student AS present
      WHERE present.class_id = item.class_id AND present.person_id = item_person.person_id)
    -- Who has it open there are its teachers.
    OR EXISTS (SELECT 1 FROM class WHERE class.class_id = item.class_id AND archive_date IS NOT NULL));

CREATE TABLE IF NOT EXISTS item_tag (
  item_id TEXT NOT NULL REFERENCES item ON DELETE CASCADE,
  tag_id TEXT NOT NULL REFERENCES class_tag ON DELETE CASCADE,
  PRIMARY KEY (item_id, tag_id)
);
CREATE INDEX IF NOT EXISTS item_tag_tag ON item_tag (tag_id, item_id);

CREATE TABLE IF NOT EXISTS item_like (
  item_id TEXT NOT NULL REFERENCES item ON DELETE CASCADE,
  person_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  like_date REAL NOT NULL,
  PRIMARY KEY (item_id, person_id)
);
CREATE INDEX IF NOT EXISTS item_like_person ON item_like (person_id);

CREATE TABLE IF NOT EXISTS item_seen (
  item_id TEXT NOT NULL REFERENCES item ON DELETE CASCADE,
  person_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  seen_date REAL NOT NULL,
  PRIMARY KEY (item_id, person_id)
);
CREATE INDEX IF NOT EXISTS item_seen_person ON item_seen (person_id, item_id);

CREATE TABLE IF NOT EXISTS item_comment (
  comment_id TEXT PRIMARY KEY,
  item_id TEXT NOT NULL REFERENCES item ON DELETE CASCADE,
  -- The post's, to count what waits without looking at posts.
  class_id TEXT,
  author_id TEXT REFERENCES person ON DELETE CASCADE,
  text TEXT,
  audio TEXT,
  is_approved INTEGER NOT NULL,
  is_blog_comment INTEGER NOT NULL DEFAULT 0,
  -- Of somebody without an account, who has commented on the class's blog.
  visitor_name TEXT,
  version INTEGER NOT NULL DEFAULT 1,
  create_date REAL NOT NULL
);
CREATE INDEX IF NOT EXISTS item_comment_author ON item_comment (author_id) WHERE author_id IS NOT NULL;
CREATE INDEX IF NOT EXISTS item_comment_item ON item_comment (item_id, create_date);
CREATE INDEX IF NOT EXISTS item_comment_waiting ON item_comment (class_id) WHERE is_approved = 0;

-- What teachers write to each other about a post.
CREATE TABLE IF NOT EXISTS private_note (
  private_note_id TEXT PRIMARY KEY,
  item_id TEXT NOT NULL REFERENCES item ON DELETE CASCADE,
  author_id TEXT REFERENCES person ON DELETE CASCADE,
  text TEXT,
  audio TEXT,
  create_date REAL NOT NULL
);
CREATE INDEX IF NOT EXISTS private_note_author ON private_note (author_id) WHERE author_id IS NOT NULL;
CREATE INDEX IF NOT EXISTS private_note_item ON private_note (item_id);

-- The voice of a comment or note goes with it.
CREATE TRIGGER IF NOT EXISTS item_comment_file AFTER DELETE ON item_comment BEGIN
  DELETE FROM item_file WHERE item_id = old.item_id AND held_by = old.comment_id;
END;
CREATE TRIGGER IF NOT EXISTS private_note_file AFTER DELETE ON private_note BEGIN
  DELETE FROM item_file WHERE item_id = old.item_id AND held_by = old.private_note_id;
END;

-- A teacher's own skills go with them into all their classes; a school's are shared by its teachers.
CREATE TABLE IF NOT EXISTS skill (
  skill_id TEXT PRIMARY KEY,
  person_id TEXT REFERENCES person ON DELETE CASCADE,
  org_id TEXT REFERENCES org ON DELETE CASCADE,
  name TEXT NOT NULL DEFAULT '',
  code TEXT NOT NULL DEFAULT '',
  subject TEXT NOT NULL DEFAULT '',
  category TEXT NOT NULL DEFAULT '',
  grade_level TEXT NOT NULL DEFAULT 'All',
  description TEXT NOT NULL DEFAULT '',
  is_archived INTEGER NOT NULL DEFAULT 0,
  create_date REAL NOT NULL
);
CREATE INDEX IF NOT EXISTS skill_person ON skill (person_id);
CREATE INDEX IF NOT EXISTS skill_org ON skill (org_id);

CREATE TABLE IF NOT EXISTS item_skill (
  item_id TEXT NOT NULL REFERENCES item ON DELETE CASCADE,
  skill_id TEXT NOT NULL REFERENCES skill ON DELETE CASCADE,
  -- 0: tagged, but not rated.
  score INTEGER NOT NULL DEFAULT 0,
  -- Which part of all stars a teacher gave, once the class has had another number of them since.
  share REAL,
  score_date REAL NOT NULL,
  PRIMARY KEY (item_id, skill_id)
);
CREATE INDEX IF NOT EXISTS item_skill_skill ON item_skill (skill_id, item_id);

-- Who runs a class, or has done so. What they have said there stays when they delete their account.
CREATE VIEW IF NOT EXISTS led_class AS
  SELECT class_id, person_id FROM class_member WHERE role = 'teacher'
  UNION ALL SELECT class_id, person_id FROM person_role JOIN class ON org_id = scope_id WHERE role = 'org_admin';
-- Whoever leaves takes along what is theirs: a child the posts that show nobody else, a teacher the skills that they alone
-- used. What those who ran a class have said of its children's work stays with that.
CREATE TRIGGER IF NOT EXISTS person_left BEFORE DELETE ON person BEGIN
  DELETE FROM item WHERE NOT is_for_everyone
    AND item_id IN (SELECT item_id FROM item_person WHERE person_id = old.person_id)
    AND NOT EXISTS (SELECT 1 FROM item_person AS other
      WHERE other.item_id = item.item_id AND other.person_id != old.person_id);
  UPDATE skill SET person_id = NULL WHERE person_id = old.person_id AND (
    EXISTS (SELECT 1 FROM item_skill WHERE item_skill.skill_id = skill.skill_id)
    OR EXISTS (SELECT 1 FROM activity_skill JOIN activity USING (prompt_id)
      WHERE activity_skill.skill_id = skill.skill_id AND class_id IS NOT NULL));
  UPDATE item_comment SET author_id = NULL WHERE author_id = old.person_id AND class_id IN (
    SELECT class_id FROM led_class WHERE person_id = old.person_id);
  UPDATE private_note SET author_id = NULL WHERE author_id = old.person_id;
END;

-- Who has looked at their child's journal on which day.
CREATE TABLE IF NOT EXISTS family_visit (
  child_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  day INTEGER NOT NULL,
  parent_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  PRIMARY KEY (child_id, day, parent_id)
) WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS family_visit_parent ON family_visit (parent_id);
