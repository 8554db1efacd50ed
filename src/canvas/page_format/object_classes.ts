// Pages are built by the names of these classes. Each makes itself known when it is loaded.
import "../frames/kivora_shortcut";
import "../objects/kivora_arrow";
import "../objects/kivora_line";
import "../objects/kivora_rounded_rect";
import "../objects/kivora_video";
import "../questions/question_drop_zone";
import "../questions/question_widget";
