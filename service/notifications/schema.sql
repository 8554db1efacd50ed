-- What has happened in a class, from the moment at which others could see it. Who may see it now is asked when it is read.
CREATE TABLE IF NOT EXISTS news (
  news_id INTEGER PRIMARY KEY,
  -- "post", "comment", "like", "note", "teacher", "family" for the class, and "connection" for the family itself.
  kind TEXT NOT NULL,
  class_id TEXT REFERENCES class ON DELETE CASCADE,
  -- Who did it.
  person_id TEXT REFERENCES person ON DELETE CASCADE,
  child_id TEXT REFERENCES person ON DELETE CASCADE,
  item_id TEXT REFERENCES item ON DELETE CASCADE,
  comment_id TEXT REFERENCES item_comment ON DELETE CASCADE,
  private_note_id TEXT REFERENCES private_note ON DELETE CASCADE,
  news_date REAL NOT NULL
);
CREATE INDEX IF NOT EXISTS news_class ON news (class_id, news_date);
CREATE INDEX IF NOT EXISTS news_person ON news (person_id, kind);
CREATE INDEX IF NOT EXISTS news_child ON news (child_id) WHERE child_id IS NOT NULL;
CREATE INDEX IF NOT EXISTS news_item ON news (item_id, kind);
CREATE INDEX IF NOT EXISTS news_comment ON news (comment_id) WHERE comment_id IS NOT NULL;
CREATE INDEX IF NOT EXISTS news_note ON news (private_note_id) WHERE private_note_id IS NOT NULL;

-- When somebody last looked at the news of a class or, with an empty class, of their children.
CREATE TABLE IF NOT EXISTS news_read (
  person_id TEXT NOT NULL REFERENCES person ON DELETE CASCADE,
  class_id TEXT NOT NULL DEFAULT '',
  read_date REAL NOT NULL,
  PRIMARY KEY (person_id, class_id)
);

-- What staff have taken back from everybody with a role. The news itself stays: others still hear of it.
CREATE TABLE IF NOT EXISTS news_taken_back (
  news_id INTEGER NOT NULL REFERENCES news ON DELETE CASCADE,
  role TEXT NOT NULL,
  PRIMARY KEY (news_id, role)
) WITHOUT ROWID;

CREATE TRIGGER IF NOT EXISTS news_post AFTER INSERT ON item
WHEN new.is_listed = 1 AND new.approval_status = 1 AND new.class_id IS NOT NULL BEGIN
  INSERT INTO news (kind, class_id, person_id, item_id, news_date)
    VALUES ('post', new.class_id, new.author_id, new.item_id, new.create_date);
END;
CREATE TRIGGER IF NOT EXISTS news_post_approved AFTER UPDATE OF is_listed, approval_status ON item
WHEN new.is_listed = 1 AND new.approval_status = 1 AND new.class_id IS NOT NULL
  AND NOT EXISTS (SELECT 1 FROM news WHERE item_id = new.item_id AND kind = 'post') BEGIN
  INSERT INTO news (kind, class_id, person_id, item_id, news_date)
    VALUES ('post', new.class_id, new.author_id, new.item_id, unixepoch('subsec'));
END;

CREATE TRIGGER IF NOT EXISTS news_comment AFTER INSERT ON item_comment
WHEN new.is_approved = 1 AND new.is_blog_comment = 0 BEGIN
  INSERT INTO news (kind, class_id, person_id, item_id, comment_id, news_date)
    VALUES ('comment', new.class_id, new.author_id, new.item_id, new.comment_id, new.create_date);
END;
CREATE TRIGGER IF NOT EXISTS news_comment_approved AFTER UPDATE OF is_approved ON item_comment
WHEN new.is_approved = 1 AND new.is_blog_comment = 0
  AND NOT EXISTS (SELECT 1 FROM news WHERE comment_id = new.comment_id) BEGIN
  INSERT INTO news (kind, class_id, person_id, item_id, comment_id, news_date)
    VALUES ('comment', new.class_id, new.author_id, new.item_id, new.comment_id, unixepoch('subsec'));
END;

CREATE TRIGGER IF NOT EXISTS news_like AFTER INSERT ON item_like BEGIN
  INSERT INTO news (kind, class_id, person_id, item_id, news_date)
    SELECT 'like', class_id, new.person_id, item_id, new.like_date FROM item WHERE item_id = new.item_id;
END;
CREATE TRIGGER IF NOT EXISTS news_like_taken_back AFTER DELETE ON item_like BEGIN
  DELETE FROM news WHERE item_id = old.item_id AND kind = 'like' AND person_id = old.person_id;
END;

CREATE TRIGGER IF NOT EXISTS news_note AFTER INSERT ON private_note BEGIN
  INSERT INTO news (kind, class_id, person_id, item_id, private_note_id, news_date)
    SELECT 'note', class_id, new.author_id, item_id, new.private_note_id, new.create_date
    FROM item WHERE item_id = new.item_id;
END;

CREATE TRIGGER IF NOT EXISTS news_teacher AFTER INSERT ON class_member WHEN new.role = 'teacher' BEGIN
  INSERT INTO news (kind, class_id, person_id, news_date)
    VALUES ('teacher', new.class_id, new.person_id, new.join_date);
END;

CREATE TRIGGER IF NOT EXISTS news_family AFTER INSERT ON family WHEN new.approved = 1 BEGIN
  INSERT INTO news (kind, class_id, person_id, child_id, news_date)
    SELECT 'connection', NULL, new.parent_id, new.child_id, new.create_date
    UNION ALL SELECT 'family', class_id, new.parent_id, new.child_id, new.create_date
      FROM class_student WHERE person_id = new.child_id;
END;
CREATE TRIGGER IF NOT EXISTS news_family_approved AFTER UPDATE OF approved ON family
WHEN new.approved = 1 AND old.approved = 0 BEGIN
  INSERT INTO news (kind, class_id, person_id, child_id, news_date)
    SELECT 'connection', NULL, new.parent_id, new.child_id, unixepoch('subsec')
    UNION ALL SELECT 'family', class_id, new.parent_id, new.child_id, unixepoch('subsec')
      FROM class_student WHERE person_id = new.child_id;
END;
CREATE TRIGGER IF NOT EXISTS news_family_ended AFTER DELETE ON family BEGIN
  DELETE FROM news WHERE person_id = old.parent_id AND child_id = old.child_id;
END;

-- Those of databases from before this table.
INSERT INTO news (kind, class_id, person_id, item_id, comment_id, news_date)
  SELECT * FROM (
    SELECT 'post', class_id, author_id, item_id, NULL, create_date FROM item
      WHERE is_listed = 1 AND approval_status = 1 AND class_id IS NOT NULL
    UNION ALL SELECT 'comment', class_id, author_id, item_id, comment_id, create_date FROM item_comment
      WHERE is_approved = 1 AND is_blog_comment = 0
  ) WHERE NOT EXISTS (SELECT 1 FROM news);
