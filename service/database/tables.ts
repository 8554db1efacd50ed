/** The rows of the database, made of the schemas: `npm test -- schema -u` writes this anew. */
export interface Tables {
  /**
   * Other tables refer to an activity by prompt_id: activity_tag, activity_skill,
   * activity_assignee and collected_activity carry that column, and nothing here is called
   * activity_id. The tags of an activity are found by joining activity.prompt_id to
   * activity_tag.prompt_id.
   */
  activity: {
    prompt_id: string;
    /**
     * Null is allowed, so an inner join with class drops such activities, and a listing that must
     * keep them needs a left join. deleted_activity.class_id takes no null, so a row without a
     * class does not fit there as it is.
     */
    class_id: string | null;
    author_id: string | null;
    state: string;
    version: number;
    create_date: number;
    name: string;
    text: string;
    teacher_notes: string;
    /**
     * Null, 0 and other numbers all fit here. In SQL `has_markdown_notes = 0` leaves out the null
     * rows, while `!value` in TypeScript lumps null and 0 together, so a check has to decide which
     * it means.
     */
    has_markdown_notes: number | null;
    audio: string | null;
    /**
     * Nullable on its own: a check that audio is there does not let the compiler take the duration
     * for a number.
     */
    audio_duration: number | null;
    example_item_id: string | null;
    template_item_id: string | null;
    grade_levels: string;
    subjects: string;
    publish_date: number;
    /**
     * Unlike publish_date this can be null. In SQL `due_date < 1000` is then null, not false, so a
     * WHERE leaves the row out, and so does the same condition under NOT.
     */
    due_date: number | null;
    archives_when_due: number;
    /**
     * A number, not a boolean: `is_pinned === true` does not compile. The type allows a pinned row
     * whose pin_date is null, so sorting by that date has to give null a place.
     */
    is_pinned: number;
    pin_date: number | null;
    is_for_everyone: number;
    source_id: string | null;
    source_lesson_id: string | null;
    source_version: number | null;
    is_saved: number;
    received_from_id: string | null;
    lesson_type: string | null;
    container_id: string | null;
    position: number;
    submission_status: string;
    editorial: string;
    share_token: string;
    link_id: string | null;
  };
  activity_assignee: {
    prompt_id: string;
    person_id: string;
  };
  activity_audience: {
    audience: string;
    prompt_id: string;
  };
  activity_collection: {
    /**
     * The way from a collection to its activities leads through collected_activity, which has this
     * id, a prompt_id and a position. SQL promises no order by itself: the query has to sort by
     * position.
     */
    prompt_collection_id: string;
    person_id: string;
    name: string;
    description: string;
    theme_id: string | null;
    web_card_image: string | null;
    web_banner_image: string | null;
    mobile_card_image: string | null;
    mobile_banner_image: string | null;
    implementation_resources: string | null;
    editorial_sections: string | null;
    create_date: number;
  };
  activity_file: {
    /**
     * There is no prompt_id here as in the tables around it, so held_by is the only column besides
     * the name by which a row can be tied to anything.
     */
    held_by: string;
    name: string;
  };
  activity_school: {
    scope_id: string;
    prompt_id: string;
  };
  activity_skill: {
    prompt_id: string;
    skill_id: string;
  };
  activity_submission: {
    prompt_id: string;
    submission_date: number;
    review_date: number | null;
    reviewer_id: string | null;
    /**
     * Null is not zero: for ratings of 4, null and 2, SQL's AVG skips the null and gives 3,
     * whereas a sum in TypeScript with `?? 0` divided by three rows gives 2.
     */
    rating: number | null;
    rejection_codes: string;
    custom_reason: string;
  };
  activity_tag: {
    prompt_id: string;
    tag_id: string;
  };
  admin_invite: {
    token_hash: string;
    org_id: string;
    inviter_id: string | null;
    email: string;
    is_mailed: number;
    create_date: number;
    expire_date: number;
  };
  ambassador_application: {
    person_id: string;
    role: string;
    answers: string;
    twitter_handle: string | null;
    qualifies: number;
    create_date: number;
  };
  blocked_person: {
    person_id: string;
    blocked_person_id: string;
    block_date: number;
  };
  blocked_word: {
    list: string;
    word: string;
    is_blocked: number;
  };
  blog: {
    blog_id: string;
    class_id: string;
    subdomain: string;
    name: string;
    description: string;
    header_image: string | null;
    show_folders: number;
    comments_enabled: number;
    /**
     * The type does not tie this to password: a 1 here still leaves password nullable, so code
     * that uses both checks both.
     */
    password_enabled: number;
    password: string | null;
    password_version: number;
    num_visits: number;
    create_date: number;
  };
  bulk_upload: {
    csv_s3_id: string;
    org_id: string;
    person_id: string;
    model_type: string;
    create_date: number;
    seen_changes: string | null;
    refused_rows: number;
    import_date: number | null;
  };
  class: {
    class_id: string;
    org_id: string | null;
    class_name: string;
    /**
     * Only text to the compiler, which checks nothing of what is inside. A single setting has to
     * be parsed out, and writing the column replaces the whole string. district, org and person
     * have such a column, too.
     */
    settings: string;
    archive_date: number | null;
    create_date: number;
    google_course_id: string | null;
    move_date: number | null;
  };
  class_code: {
    code: string;
    class_id: string;
    kind: string;
    person_id: string | null;
    giver_id: string | null;
    image_id: string | null;
    is_shown: number;
    expire_date: number | null;
  };
  class_member: {
    class_id: string;
    person_id: string;
    /**
     * Narrower than person_role.role, which is any string: a role read from there has to be
     * narrowed to one of these two before it fits.
     */
    role: "teacher" | "student";
    join_date: number;
    /**
     * This and shut_out_date are nullable separately, so a row can have both, one or neither. That
     * a row exists does not tell which, so a query for members has to look at these columns as
     * well.
     */
    leave_date: number | null;
    shut_out_date: number | null;
    is_guest: number | null;
  };
  class_tag: {
    tag_id: string;
    class_id: string;
    tag_name: string;
    tag_color: string;
    create_date: number;
  };
  client_log: {
    log_id: number;
    person_id: string | null;
    level: string;
    message: string;
    details: string;
    create_date: number;
  };
  collected_activity: {
    prompt_collection_id: string;
    prompt_id: string;
    position: number;
  };
  completed_course: {
    person_id: string;
    course_id: string;
    complete_date: number;
  };
  connected_blog: {
    class_id: string;
    blog_id: string;
    /**
     * Has the type of blog.password_version and can be compared with it through blog_id: 3 here
     * and 4 there means that the two no longer agree.
     */
    password_version: number;
    connect_date: number;
  };
  consent: {
    person_id: string;
    consent: string;
    give_date: number;
  };
  conversation: {
    conversation_id: string;
    author_id: string;
    label: string | null;
    is_closed_to_group: number;
    replies_enabled: number;
    has_begun: number;
    first_temp_id: string | null;
    create_date: number;
    last_updated: number;
    last_number: number;
    message_count: number;
  };
  conversation_class: {
    conversation_id: string;
    class_id: string;
    roles: string;
  };
  conversation_hidden: {
    conversation_id: string;
    person_id: string;
  };
  conversation_person: {
    conversation_id: string;
    person_id: string;
    is_owner: number;
    can_view: number;
    /**
     * Compare this with null explicitly: `if (settled_number)` would treat the number 0 as if
     * there were none.
     */
    settled_number: number | null;
    is_let_back: number | null;
  };
  conversation_read: {
    conversation_id: string;
    person_id: string;
    last_seen_number: number;
    seen_date: number;
  };
  coteacher_invite: {
    token_hash: string;
    class_id: string;
    inviter_id: string | null;
    /**
     * Can be null, though admin_invite.email can't. Code shared by both kinds of invite has to
     * cope with one that has no address.
     */
    email: string | null;
    is_mailed: number;
    create_date: number;
    expire_date: number;
    is_used: number;
  };
  deleted_activity: {
    prompt_id: string;
    class_id: string;
    name: string;
  };
  district: {
    district_id: string;
    name: string;
    settings: string;
    create_date: number;
  };
  email_click: {
    click_id: number;
    person_id: string | null;
    click_info: string;
    create_date: number;
  };
  failure: {
    subject: string;
    count: number;
    last_date: number;
  };
  family: {
    parent_id: string;
    child_id: string;
    approved: number;
    create_date: number;
  };
  family_invite: {
    family_invite_id: string;
    token: string | null;
    student_id: string;
    class_id: string;
    contact: string;
    contact_key: string;
    status: string;
    family_member_id: string | null;
    inviter_id: string | null;
    create_date: number;
  };
  family_visit: {
    child_id: string;
    day: number;
    parent_id: string;
  };
  feature_flag: {
    flag: string;
    scope_id: string;
    /**
     * Text, so `if (value)` holds for "0" and "false" as well. Compare it with the expected string
     * or parse it first.
     */
    value: string;
    end_date: number | null;
  };
  former_google: {
    outside_id: string;
    person_id: string;
  };
  former_way_in: {
    person_id: string;
    email: string | null;
    password_hash: string | null;
  };
  google_roster: {
    email: string;
    class_id: string;
  };
  hidden_lesson: {
    org_id: string;
    prompt_id: string;
  };
  home_code: {
    code_hash: string;
    person_id: string;
    class_id: string | null;
    giver_id: string | null;
    create_date: number;
  };
  infographic: {
    name: string;
    title: string;
    create_date: number;
  };
  item: {
    item_id: string;
    class_id: string | null;
    author_id: string | null;
    primary_item_type: string;
    approval_status: number;
    create_date: number;
    version: number;
    /**
     * A number beside another number: passing version where this one is meant compiles without
     * complaint.
     */
    content_version: number;
    edit_id: string | null;
    is_listed: number;
    attachment_target_type: string | null;
    is_private: number;
    is_on_blog: number;
    is_pinned: number;
    pin_date: number | null;
    is_for_everyone: number;
    /**
     * Holds an activity's prompt_id under a longer name. COUNT of this column skips the items
     * where it is null, while COUNT(*) includes them.
     */
    in_response_to_prompt_id: string | null;
    share_token: string;
    text: string | null;
    num_pages: number;
    has_sounds: number;
    has_links: number;
    has_videos: number;
    image: string | null;
    /**
     * Check for null before any arithmetic: in JavaScript 300 / null is Infinity and null / 2 is
     * 0, so a missing width that slips past the compiler gives a wrong size and no error.
     */
    image_width: number | null;
    image_height: number | null;
    audio: string | null;
    audio_duration: number | null;
    video: string | null;
    video_duration: number | null;
    attachment: string | null;
    file_mime_type: string | null;
    questions: string | null;
    question_responses: string | null;
  };
  item_comment: {
    comment_id: string;
    item_id: string;
    class_id: string | null;
    author_id: string | null;
    text: string | null;
    audio: string | null;
    is_approved: number;
    is_blog_comment: number;
    visitor_name: string | null;
    version: number;
    create_date: number;
  };
  item_file: {
    item_id: string;
    held_by: string;
    name: string;
  };
  item_like: {
    item_id: string;
    person_id: string;
    like_date: number;
  };
  item_page: {
    item_id: string;
    item_page_id: string;
    position: number;
    link_ref_id: string | null;
    must_stay: number;
    image: string | null;
    image_width: number | null;
    image_height: number | null;
    caption: string | null;
    audio_caption: string | null;
    audio_caption_duration: number | null;
    video: string | null;
    video_duration: number | null;
    hotspots: string;
    words: string | null;
    is_drawn_over: number | null;
    canvas: string | null;
  };
  item_person: {
    item_id: string;
    person_id: string;
  };
  item_seen: {
    item_id: string;
    person_id: string;
    seen_date: number;
  };
  item_skill: {
    item_id: string;
    skill_id: string;
    score: number;
    share: number | null;
    score_date: number;
  };
  item_tag: {
    item_id: string;
    tag_id: string;
  };
  item_upload: {
    upload_id: string;
    item_id: string;
    chosen: string;
  };
  kept_answer: {
    deed: string;
    asker: string;
    /**
     * A row can exist with a null answer, which is different from having no row. A lookup that
     * returns `row?.answer ?? null` loses that difference.
     */
    answer: string | null;
    create_date: number;
  };
  library_page: {
    environment: string;
    page_id: string;
    configuration: string;
  };
  lms_assignment: {
    prompt_id: string;
    launch_id: string;
    source_id: string;
    is_hidden: number;
  };
  lms_config: {
    district_id: string;
    create_date: number;
  };
  lms_course: {
    /**
     * lms_launch has issuer and course_id as well, and matching both leads from a launch to its
     * class. By course_id alone, equal ids of two issuers would be mixed up.
     */
    issuer: string;
    course_id: string;
    class_id: string;
  };
  lms_key: {
    name: string;
    private_key: string;
  };
  lms_launch: {
    launch_id: string;
    issuer: string;
    client_id: string;
    district_id: string;
    message_id: string;
    needs_sign_in: number;
    subject: string;
    role: string | null;
    course_id: string;
    course_name: string;
    user_name: string;
    /**
     * Can be null here but not in lms_user, so a launch needs its person before its issuer,
     * subject and person_id can make a row there.
     */
    person_id: string | null;
    deployment_id: string;
    return_url: string | null;
    return_data: string | null;
    create_date: number;
  };
  lms_registration: {
    issuer: string;
    client_id: string;
    district_id: string;
    create_date: number;
  };
  lms_user: {
    issuer: string;
    subject: string;
    person_id: string;
    home_code: string | null;
  };
  mailed_code: {
    person_id: string;
    code_hash: string;
    expire_date: number;
  };
  mailed_token: {
    token_hash: string;
    purpose: string;
    person_id: string;
    expire_date: number;
  };
  merged_person: {
    former_id: string;
    person_id: string;
  };
  message: {
    /**
     * Not the message's id, which is the string below. conversation.last_number and
     * conversation_read.last_seen_number are numbers, too, so they can be compared with this
     * column but not with message_id.
     */
    number: number;
    message_id: string;
    conversation_id: string;
    author_id: string;
    content: string;
    temp_id: string | null;
    item_id: string | null;
    linked_message_id: string | null;
    create_date: number;
    last_updated: number;
    is_removed: number;
    removed_by: string | null;
  };
  message_version: {
    message_id: string;
    version: number;
    content: string;
    item_id: string | null;
    version_date: number;
  };
  messaging_access: {
    person_id: string;
    first_date: number;
  };
  news: {
    news_id: number;
    /**
     * A plain string, and the references after it are all nullable. Checking the kind therefore
     * narrows none of them: item_id or comment_id needs its own null check.
     */
    kind: string;
    class_id: string | null;
    person_id: string | null;
    child_id: string | null;
    item_id: string | null;
    comment_id: string | null;
    private_note_id: string | null;
    news_date: number;
  };
  news_read: {
    person_id: string;
    class_id: string;
    read_date: number;
  };
  news_taken_back: {
    news_id: number;
    role: string;
  };
  org: {
    org_id: string;
    district_id: string | null;
    name: string;
    settings: string;
    create_date: number;
  };
  org_note: {
    org_id: string;
    is_high_value: number;
    internal_note: string;
    salesforce_id: string | null;
  };
  org_student: {
    org_id: string;
    person_id: string;
    /**
     * person has a display_name, too. A query that joins the two tables has to name the one it
     * means, or the column is ambiguous.
     */
    display_name: string;
    archive_date: number | null;
    former_archive_date: number | null;
  };
  outside_code: {
    code: string;
    provider: string;
    account: string | null;
    expire_date: number;
  };
  outside_id: {
    provider: string;
    outside_id: string;
    owner_id: string;
  };
  outside_lms_assignment: {
    assignment_id: number;
    course_id: string;
    title: string;
    prompt_id: string;
  };
  person: {
    person_id: string;
    /**
     * Can be null, so it can't serve as the key of a person. `NULL = NULL` is not true in SQL, so
     * a join on email never matches two people without one.
     */
    email: string | null;
    email_verified: number;
    password_hash: string | null;
    first_name: string;
    last_name: string;
    display_name: string;
    photo: string | null;
    mobile_number: string | null;
    account_type: string | null;
    org_person_id: string | null;
    is_sample: number;
    school_record_id: string | null;
    language: string;
    last_seen_country: string | null;
    settings: string;
    create_date: number;
  };
  person_role: {
    person_id: string;
    role: string;
    /**
     * feature_flag, activity_school and roster_sync have a scope_id, too. Any string compiles
     * here, so the type does not tell which table an id comes from.
     */
    scope_id: string;
    join_date: number | null;
  };
  place_change: {
    person_id: string;
    place_id: string;
  };
  presence: {
    person_id: string;
    day: number;
    last_date: number;
  };
  private_note: {
    private_note_id: string;
    item_id: string;
    author_id: string | null;
    text: string | null;
    audio: string | null;
    create_date: number;
  };
  public_profile: {
    person_id: string;
    name: string;
    description: string;
    theme_id: string | null;
    photo: string | null;
  };
  push_recipient: {
    task_info_id: string;
    person_id: string;
    app: string;
    sending_id: string | null;
    is_sent: number;
  };
  push_token: {
    token: string;
    person_id: string;
    kind: string;
  };
  recovery_code: {
    person_id: string;
    code_hash: string;
    expire_date: number;
  };
  removed_colleague: {
    place_id: string;
    person_id: string;
    remove_date: number;
  };
  removed_family: {
    parent_id: string;
    child_id: string;
    remove_date: number;
  };
  roster_import: {
    import_id: string;
    org_id: string;
    create_date: number;
    csv_name: string;
    state: string;
  };
  roster_step: {
    import_id: string;
    position: number;
    step: string;
    is_done: number;
  };
  roster_sync: {
    scope_id: string;
    district_id: string;
    roster_id: string;
    /**
     * A misspelt status does not compile here, unlike in task.status or family_invite.status,
     * which take any string. A further state has to be added to the schema first.
     */
    status: "connected" | "in_progress" | "on_hold" | "error";
    step: string;
    run_start: number;
    pace: number;
    is_full: number;
    bypasses_holds: number;
    started_by: string | null;
    log: string;
    is_paused: number;
    last_success: number | null;
  };
  roster_sync_error: {
    scope_id: string;
    kind: string;
    record_id: string;
    record_name: string;
    create_date: number;
  };
  roster_sync_link: {
    scope_id: string;
    one_id: string;
    other_id: string;
  };
  scheduled_message: {
    scheduled_message_id: string;
    conversation_id: string;
    author_id: string;
    content: string;
    item_id: string | null;
    scheduled_time: number;
    refusal: string | null;
  };
  school_record: {
    school_record_id: string;
    org_id: string | null;
    name: string;
    street: string | null;
    city: string | null;
    state: string | null;
    /**
     * Text keeps leading zeros: "01234" would become 1234 if it were turned into a number.
     */
    zip: string | null;
    country: string;
    parent_id: string | null;
    external_id: string | null;
    national_id: string | null;
    website: string | null;
    is_closed: number;
    /**
     * Nullable, unlike person.create_date or org.create_date, so code that sorts or formats those
     * can't take this one without a null check.
     */
    create_date: number | null;
    is_test: number;
  };
  seen_hint: {
    person_id: string;
    hint: string;
  };
  session: {
    session_id: string;
    token_hash: string;
    /**
     * person_id and class_id are nullable separately, and the type allows a session that has
     * neither.
     */
    person_id: string | null;
    class_id: string | null;
    home_code: string | null;
    giver_id: string | null;
    method: string;
    is_lti: number;
    user_agent: string | null;
    ip_addresses: string;
    create_date: number;
    last_used: number;
  };
  skill: {
    skill_id: string;
    person_id: string | null;
    org_id: string | null;
    name: string;
    code: string;
    subject: string;
    category: string;
    grade_level: string;
    description: string;
    is_archived: number;
    create_date: number;
  };
  skills_upload: {
    csv_s3_id: string;
    org_id: string;
    person_id: string;
    create_date: number;
    is_valid: number;
    import_date: number | null;
  };
  staff_csv: {
    csv_key: string;
    input: string;
    output: string | null;
  };
  staff_deed: {
    deed_id: number;
    staff_id: string;
    subject_id: string;
    deed: string;
    create_date: number;
  };
  stored_file: {
    name: string;
    person_id: string | null;
    class_id: string | null;
    grant_date: number;
    /**
     * SUM skips null: sizes of 100, null and 50 add up to 150, and the total does not show that
     * one is unknown. With nothing but nulls the sum itself is null.
     */
    size: number | null;
    is_held: number;
  };
  student_group: {
    /**
     * Members are found by this name in student_group_member, where person_id is the pupil's own
     * id: the two are both strings and easily swapped.
     */
    person_group_id: string;
    class_id: string;
    name: string;
    icon: string | null;
  };
  student_group_member: {
    person_group_id: string;
    person_id: string;
  };
  survey: {
    survey_id: string;
    survey_type: "satisfaction" | "nps";
    person_id: string;
    /**
     * Not the same set as class_member.role: "teacher" is the only value that fits both, so
     * neither type can stand in for the other.
     */
    user_role: "teacher" | "parent" | "org_admin";
    is_initial: number;
    score: number;
    comment: string;
    days: number;
    response_date: number;
  };
  task: {
    /**
     * task_artifact and push_recipient refer to a task by this name, and there is no task_id.
     */
    task_info_id: string;
    person_id: string;
    status: string;
    task_mode: string | null;
    param: string;
    result: string | null;
    polling_interval: number;
    create_date: number;
    kind: string | null;
    org_id: string | null;
    progress: number | null;
  };
  task_artifact: {
    piece_id: number;
    task_info_id: string;
    json: string;
  };
  teacher_invite: {
    invite_id: string;
    external_id: string;
    inviter_id: string;
    email: string;
    first_name: string;
    last_name: string;
    click_count: number;
    person_id: string | null;
    create_date: number;
  };
  two_factor: {
    person_id: string;
    /**
     * This and offered_app_secret are nullable separately, so a row can exist with neither:
     * finding one does not prove that there is a secret.
     */
    app_secret: string | null;
    offered_app_secret: string | null;
    last_app_step: number;
    is_email_enabled: number;
  };
  unused_file: {
    name: string;
    remove_date: number;
  };
  verification_mail: {
    token_hash: string;
    person_id: string;
    send_date: number;
    click_date: number | null;
    /**
     * The type allows this without a click_date, so one can't be concluded from the other.
     */
    complete_date: number | null;
  };
}
