// Services that only the console's second script needs. They register themselves when their modules load.
import "./data/activity_data_manager";
import "./data/blog_data_manager";
import "./data/class_data_manager";
import "./data/district_data_service";
import "./data/org_data_manager";
import "./data/school_data_manager";
import "./data/skill_data_service";
import "./data/student_data_manager";
