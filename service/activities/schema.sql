-- What teachers ask of students: in the libraries of teachers, schools and Kivora, and as the copies of classes.
CREATE TABLE IF NOT EXISTS activity (
  prompt_id TEXT PRIMARY KEY,
  -- Of a class's copy. All others stand in libraries.
  class_id TEXT REFERENCES class ON DELETE CASCADE,
  -- Who wrote, saved or assigned it.
  author_id TEXT REFERENCES person ON DELETE SET NULL,
  -- "new" until it is first saved, then "library", or "shared" once its author has left it to the libraries of others;
  -- those of classes are a draft, scheduled, published or archived.
  state TEXT NOT NULL,
  version INTEGER NOT NULL DEFAULT 1,
  create_date REAL NOT NULL,
  name TEXT NOT NULL DEFAULT '',
  text TEXT NOT NULL DEFAULT '',
  teacher_notes TEXT NOT NULL DEFAULT '',
  -- Kivora's editors write them in Markdown. What teachers write stays as it is. Null in what an earlier version stored.
  has_markdown_notes INTEGER,
  audio TEXT,
  audio_duration REAL,
  example_item_id TEXT REFERENCES item ON DELETE SET NULL,
  template_item_id TEXT REFERENCES item ON DELETE SET NULL,
  grade_levels TEXT NOT NULL DEFAULT '[]',
  subjects TEXT NOT NULL DEFAULT '[]',

  -- In a class: when students see it, or will.
  publish_date REAL NOT NULL,
  due_date REAL,
  archives_when_due INTEGER NOT NULL DEFAULT 0,
  is_pinned INTEGER NOT NULL DEFAULT 0,
  pin_date REAL,
  -- 0 for those who stand in activity_assignee alone; else later students get it, too.
  is_for_everyone INTEGER NOT NULL DEFAULT 1,

  -- What it was copied from, and for a class's copy the lesson that was assigned.
  source_id TEXT,
  source_lesson_id TEXT,
  -- How far the source was then: its own version, and this number of its own. Null in what an earlier version stored.
  source_version INTEGER,
  -- A copy of somebody else's, kept in one's own library.
  is_saved INTEGER NOT NULL DEFAULT 0,
  -- And who that is.
  received_from_id TEXT REFERENCES person ON DELETE SET NULL,

  lesson_type TEXT,
  -- The lesson that holds it, and its place there.
  container_id TEXT REFERENCES activity ON DELETE CASCADE,
  position INTEGER NOT NULL DEFAULT 0,
  submission_status TEXT NOT NULL DEFAULT 'not_submitted',
  -- What Kivora's editors say about it, as JSON.
  editorial TEXT NOT NULL DEFAULT '{}',
  -- Lets teachers read and save it.
  share_token TEXT NOT NULL,
  -- Leads students to it; what they find there is for their own rights.
  link_id TEXT
);
CREATE INDEX IF NOT EXISTS activity_received_from ON activity (received_from_id) WHERE received_from_id IS NOT NULL;
CREATE INDEX IF NOT EXISTS activity_class ON activity (class_id, state, is_pinned, publish_date);
CREATE INDEX IF NOT EXISTS activity_author ON activity (author_id, class_id, create_date);
CREATE INDEX IF NOT EXISTS activity_source ON activity (source_id, author_id);
CREATE INDEX IF NOT EXISTS activity_container ON activity (container_id, position);
CREATE INDEX IF NOT EXISTS activity_link ON activity (link_id);
CREATE INDEX IF NOT EXISTS activity_submission_status ON activity (submission_status);
CREATE INDEX IF NOT EXISTS activity_example ON activity (example_item_id);
CREATE INDEX IF NOT EXISTS activity_template ON activity (template_item_id);
-- What the clock changes.
CREATE INDEX IF NOT EXISTS activity_scheduled ON activity (publish_date) WHERE state = 'scheduled';
CREATE INDEX IF NOT EXISTS activity_due ON activity (due_date) WHERE state = 'published' AND archives_when_due = 1;

-- Its example and template were made for it alone; the answers stay.
CREATE TRIGGER IF NOT EXISTS activity_posts AFTER DELETE ON activity BEGIN
  DELETE FROM item WHERE item_id IN (old.example_item_id, old.template_item_id) AND is_listed = 0;
END;

CREATE TABLE IF NOT EXISTS activity_assignee (
  prompt_id TEXT NOT NULL REFERENCES activity ON DELETE CASCADE,
  person_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  PRIMARY KEY (prompt_id, person_id)
);
CREATE INDEX IF NOT EXISTS activity_assignee_person ON activity_assignee (person_id, prompt_id);

CREATE TABLE IF NOT EXISTS activity_tag (
  prompt_id TEXT NOT NULL REFERENCES activity ON DELETE CASCADE,
  tag_id TEXT NOT NULL REFERENCES class_tag ON DELETE CASCADE,
  PRIMARY KEY (prompt_id, tag_id)
);
CREATE INDEX IF NOT EXISTS activity_tag_tag ON activity_tag (tag_id, prompt_id);

CREATE TABLE IF NOT EXISTS activity_skill (
  prompt_id TEXT NOT NULL REFERENCES activity ON DELETE CASCADE,
  skill_id TEXT NOT NULL REFERENCES skill ON DELETE CASCADE,
  PRIMARY KEY (prompt_id, skill_id)
);
CREATE INDEX IF NOT EXISTS activity_skill_skill ON activity_skill (skill_id);

-- Where it is published beyond its author's library: to the community or in Kivora's lessons.
CREATE TABLE IF NOT EXISTS activity_audience (
  audience TEXT NOT NULL,
  prompt_id TEXT NOT NULL REFERENCES activity ON DELETE CASCADE,
  PRIMARY KEY (audience, prompt_id)
);
CREATE INDEX IF NOT EXISTS activity_audience_activity ON activity_audience (prompt_id);

-- When it was offered to the community, and what Kivora's editors last said to it.
CREATE TABLE IF NOT EXISTS activity_submission (
  prompt_id TEXT PRIMARY KEY REFERENCES activity ON DELETE CASCADE,
  submission_date REAL NOT NULL,
  review_date REAL,
  reviewer_id TEXT REFERENCES person ON DELETE SET NULL,
  -- From 0 to 5 stars.
  rating INTEGER,
  -- Why it was rejected, until it is approved.
  rejection_codes TEXT NOT NULL DEFAULT '[]',
  custom_reason TEXT NOT NULL DEFAULT ''
);
CREATE INDEX IF NOT EXISTS activity_submission_reviewer ON activity_submission (reviewer_id);

-- What teachers have offered to everybody leaves the Community Library with them, and its editors' list. Copies and schools
-- keep theirs, and Kivora what its own people have written.
CREATE TRIGGER IF NOT EXISTS author_left BEFORE DELETE ON person
WHEN NOT EXISTS (SELECT 1 FROM person_role WHERE person_id = old.person_id AND role = 'admin') BEGIN
  DELETE FROM activity_audience WHERE audience IN ('community_prod_v2', 'community_submission_queue')
    AND prompt_id IN (SELECT prompt_id FROM activity WHERE author_id = old.person_id);
  UPDATE activity SET submission_status = 'not_submitted'
    WHERE author_id = old.person_id AND submission_status != 'not_submitted';
END;
DELETE FROM activity_audience WHERE (SELECT user_version FROM pragma_user_version) < 3
  AND audience IN ('community_prod_v2', 'community_submission_queue')
  AND prompt_id IN (SELECT prompt_id FROM activity JOIN activity_submission USING (prompt_id) WHERE author_id IS NULL);
UPDATE activity SET submission_status = 'not_submitted' WHERE (SELECT user_version FROM pragma_user_version) < 3
  AND author_id IS NULL AND prompt_id IN (SELECT prompt_id FROM activity_submission);

-- How Kivora's editors arrange the pages of the library, as JSON. Teachers see those of "prod".
CREATE TABLE IF NOT EXISTS library_page (
  environment TEXT NOT NULL,
  page_id TEXT NOT NULL,
  configuration TEXT NOT NULL,
  PRIMARY KEY (environment, page_id)
);

-- The schools and districts in whose libraries it stands.
CREATE TABLE IF NOT EXISTS activity_school (
  scope_id TEXT NOT NULL,
  prompt_id TEXT NOT NULL REFERENCES activity ON DELETE CASCADE,
  PRIMARY KEY (scope_id, prompt_id)
);
CREATE INDEX IF NOT EXISTS activity_school_activity ON activity_school (prompt_id);

-- Kivora's lessons that a school doesn't show its teachers.
CREATE TABLE IF NOT EXISTS hidden_lesson (
  org_id TEXT NOT NULL REFERENCES org ON DELETE CASCADE,
  prompt_id TEXT NOT NULL REFERENCES activity ON DELETE CASCADE,
  PRIMARY KEY (org_id, prompt_id)
);
CREATE INDEX IF NOT EXISTS hidden_lesson_activity ON hidden_lesson (prompt_id);

-- Stored files that an activity, a collection or a profile shows. Copies share them.
CREATE TABLE IF NOT EXISTS activity_file (
  held_by TEXT NOT NULL,
  name TEXT NOT NULL,
  PRIMARY KEY (held_by, name)
);
CREATE INDEX IF NOT EXISTS activity_file_name ON activity_file (name);
CREATE TRIGGER IF NOT EXISTS activity_file_unused AFTER DELETE ON activity_file BEGIN
  INSERT INTO unused_file (name) VALUES (old.name) ON CONFLICT DO UPDATE SET remove_date = 0;
END;
CREATE TRIGGER IF NOT EXISTS activity_file_held AFTER DELETE ON activity BEGIN
  DELETE FROM activity_file WHERE held_by = old.prompt_id;
END;

-- What was deleted in a class: answers still say what they are for, also those that come later.
CREATE TABLE IF NOT EXISTS deleted_activity (
  prompt_id TEXT PRIMARY KEY,
  class_id TEXT NOT NULL REFERENCES class ON DELETE CASCADE,
  name TEXT NOT NULL
);
CREATE INDEX IF NOT EXISTS deleted_activity_class ON deleted_activity (class_id);
CREATE TRIGGER IF NOT EXISTS activity_deleted AFTER DELETE ON activity BEGIN
  INSERT OR REPLACE INTO deleted_activity (prompt_id, class_id, name)
  SELECT old.prompt_id, class_id, old.name FROM class WHERE class_id = old.class_id;
END;

-- The answers to an activity.
CREATE INDEX IF NOT EXISTS item_answer ON item (in_response_to_prompt_id) WHERE in_response_to_prompt_id IS NOT NULL;

-- In which a teacher keeps activities of their library.
CREATE TABLE IF NOT EXISTS activity_collection (
  prompt_collection_id TEXT PRIMARY KEY,
  person_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  name TEXT NOT NULL,
  description TEXT NOT NULL DEFAULT '',
  theme_id TEXT,
  web_card_image TEXT,
  web_banner_image TEXT,
  mobile_card_image TEXT,
  mobile_banner_image TEXT,
  -- JSON: {resources} and {sections}.
  implementation_resources TEXT,
  editorial_sections TEXT,
  create_date REAL NOT NULL
);
CREATE INDEX IF NOT EXISTS activity_collection_person ON activity_collection (person_id);
CREATE TRIGGER IF NOT EXISTS activity_collection_file AFTER DELETE ON activity_collection BEGIN
  DELETE FROM activity_file WHERE held_by = old.prompt_collection_id;
END;

CREATE TABLE IF NOT EXISTS collected_activity (
  prompt_collection_id TEXT NOT NULL REFERENCES activity_collection ON DELETE CASCADE,
  prompt_id TEXT NOT NULL REFERENCES activity ON DELETE CASCADE,
  position INTEGER NOT NULL,
  PRIMARY KEY (prompt_collection_id, prompt_id)
);
CREATE INDEX IF NOT EXISTS collected_activity_activity ON collected_activity (prompt_id);

-- How an author appears in the libraries.
CREATE TABLE IF NOT EXISTS public_profile (
  person_id TEXT PRIMARY KEY REFERENCES person ON DELETE CASCADE,
  -- Empty where it is that of the account.
  name TEXT NOT NULL,
  description TEXT NOT NULL DEFAULT '',
  theme_id TEXT,
  photo TEXT
);
UPDATE public_profile SET name = '' WHERE (SELECT user_version FROM pragma_user_version) < 3
  AND name = (SELECT display_name FROM person WHERE person.person_id = public_profile.person_id);
CREATE TRIGGER IF NOT EXISTS public_profile_file AFTER DELETE ON public_profile BEGIN
  DELETE FROM activity_file WHERE held_by = 'pub.' || old.person_id;
END;
