-- The activities of a range of days, whatever their state.
CREATE INDEX IF NOT EXISTS activity_date ON activity (class_id, publish_date, prompt_id);
