-- What a class shows to everybody. The posts on it: item.is_on_blog = 1.
CREATE TABLE IF NOT EXISTS blog (
  blog_id TEXT PRIMARY KEY,
  class_id TEXT NOT NULL UNIQUE REFERENCES class ON DELETE CASCADE,
  -- The last part of its address.
  subdomain TEXT NOT NULL UNIQUE COLLATE NOCASE,
  name TEXT NOT NULL,
  description TEXT NOT NULL DEFAULT '',
  header_image TEXT,
  show_folders INTEGER NOT NULL DEFAULT 1,
  comments_enabled INTEGER NOT NULL DEFAULT 1,
  password_enabled INTEGER NOT NULL DEFAULT 0,
  -- Sealed, not hashed: teachers look it up for those who ask them.
  password TEXT,
  -- Counts the passwords. Who knows an older one has to give the new one.
  password_version INTEGER NOT NULL DEFAULT 0,
  num_visits INTEGER NOT NULL DEFAULT 0,
  create_date REAL NOT NULL
);
CREATE TRIGGER IF NOT EXISTS blog_header_replaced AFTER UPDATE OF header_image ON blog
WHEN old.header_image IS NOT NULL AND new.header_image IS NOT old.header_image BEGIN
  INSERT INTO unused_file (name) VALUES (old.header_image) ON CONFLICT DO UPDATE SET remove_date = 0;
END;
CREATE TRIGGER IF NOT EXISTS blog_header_removed AFTER DELETE ON blog WHEN old.header_image IS NOT NULL BEGIN
  INSERT INTO unused_file (name) VALUES (old.header_image) ON CONFLICT DO UPDATE SET remove_date = 0;
END;

-- The blogs of other classes that a class may read in the app.
CREATE TABLE IF NOT EXISTS connected_blog (
  class_id TEXT NOT NULL REFERENCES class ON DELETE CASCADE,
  blog_id TEXT NOT NULL REFERENCES blog ON DELETE CASCADE,
  -- Of the password that the class has given; 0 where there was none.
  password_version INTEGER NOT NULL,
  connect_date REAL NOT NULL,
  PRIMARY KEY (class_id, blog_id)
);
CREATE INDEX IF NOT EXISTS connected_blog_blog ON connected_blog (blog_id);
-- Older databases don't say who has given one to a blog that is open now.
UPDATE connected_blog SET password_version = 0 WHERE (SELECT user_version FROM pragma_user_version) < 3
  AND blog_id IN (SELECT blog_id FROM blog WHERE NOT password_enabled);
