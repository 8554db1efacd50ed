/*
 * Holds a maker for each type of test mail. Some return mails with words written here, for the
 * caller to send; others call the function that sends the real mail and return nothing. Both take
 * people, class and school from the TestMailRequest, and some throw when the mail would make no
 * sense for them. The functions at the end find receivers and count posts.
 */
import type { EmailTest } from "../../../src/core/records/email_tests";
import { mailActivationLink } from "../../accounts/passwords";
import { welcome } from "../../accounts/sign_up";
import { tellClassIsOpen } from "../../classes/families/class_access";
import { tellPasswordChanged } from "../../classes/students/student_editor";
import type { Database } from "../../database/database";
import { overtaken } from "../../http/errors";
import type { Mail } from "../../outbox";
import { askTeachers, tellLetIn } from "../../people/families/requests";
import { taughtSchools } from "../../people/roles";
import type { PersonRow } from "../../people/rows";
import { administratorsOf } from "../dashboards/administrators";
import type { TestMailRequest } from "./request";
import { mailVerification } from "./verification_mail";

/** Nobody's address is nothing: they get no mail. */
type TestMail = Omit<Mail, "to" | "date"> & { to?: string | null };

/**
 * The least a child must have for the yearly mail: 14 posts are refused, 15 pass.
 */
const FEWEST_ITEMS = 15;

/**
 * The set gives people who share an address a single mail. Missing addresses stay in as an entry
 * without a receiver, which the sender skips: from a, a and null come two entries, of which one is
 * sent.
 */
const toAll = (people: Iterable<{ email?: string | null }>, words: Omit<TestMail, "to">): TestMail[] => {
  const addresses = new Set([...people].map(({ email }) => email));
  return [...addresses].map((to) => ({ to, ...words }));
};

/** Those that Kivora sends by itself it sends here, too; of the others staff get an idea. */
export const TEST_MAILS: Record<EmailTest, (request: TestMailRequest) => TestMail[] | void> = {
  verification(request) {
    const { person_id, email } = request.person("email");
    // Only "2" makes it a reminder; any other text gives the first request.
    const isReminder = request.text("verification_email_type") === "2";
    // Without an address nothing goes out, and the caller then reports that nobody gets this mail.
    if (email) mailVerification(request.service, { person_id, email }, isReminder);
  },

  // Deletes nothing: the class is only looked up for its name, so it must still exist.
  safe_delete_class(request) {
    const { class_name } = request.schoolClass;
    return toAll([request.person("person_id")], {
      subject: `${class_name} was deleted`,
      text: `You have deleted the class ${class_name}. If that was a mistake, please write to Kivora's support.`,
    });
  },

  new_coadmin: (request) =>
    toAll([request.person("person_id")], {
      subject: `You are now an administrator of ${request.school.name}`,
      text: "You find the school's classes and people in your account.",
    }),

  // The mail goes to removed_user_id, while auth_user_id only lends the name in the text. Nobody
  // loses a role by it.
  remove_coadmin: (request) =>
    toAll([request.person("removed_user_id")], {
      subject: `You are no longer an administrator of ${request.school.name}`,
      text: `${request.person("auth_user_id").display_name} has taken you off the school's administrators.`,
    }),

  school_import_complete(request) {
    const { org_id, name } = request.school;
    // The flag is_first_send changes the subject only; receivers and text stay the same.
    return toAll(administratorsOf(request.db, org_id).objects, {
      subject: request.flag("is_first_send")
        ? `The classes of ${name} are on Kivora`
        : `The classes of ${name} are waiting on Kivora`,
      text: "The import is complete. Teachers see their classes when they sign in.",
    });
  },

  class_year_end_summary_infographic_teachers(request) {
    const { class_id, class_name } = request.schoolClass;
    // A trial changes only who gets the mail: the name and the number of posts are still those of
    // the class.
    return toAll(request.flag("send_test_only") ? [request.staff] : teachersOf(request.db, class_id), {
      subject: `The year of ${class_name}`,
      text: `${class_name} has made ${countPosts(request.db, "class_id", class_id)} posts. What a year!`,
    });
  },

  child_year_end_infographic_parents(request) {
    const { person_id, display_name } = request.person("child_id");
    const count = countPosts(request.db, "person_id", person_id);
    // Checked before the receivers are chosen, so a trial with send_test_only is refused for too
    // few posts as well.
    if (count < FEWEST_ITEMS) {
      throw overtaken(
        `${display_name} has made only ${count} posts.`,
        `Child must have at least ${FEWEST_ITEMS} items for this email to work.`,
      );
    }
    return toAll(request.flag("send_test_only") ? [request.staff] : parentsOf(request.db, person_id), {
      subject: `${display_name}'s year`,
      text: `${display_name} has made ${count} posts. Have a look at how they have grown.`,
    });
  },

  // The form names nobody, and this isn't true: families and schools would believe it.
  archived_class_parent: (request) =>
    toAll([request.staff], {
      subject: `${request.schoolClass.class_name} has ended`,
      text: "Your child's journal stays where it is. You can read it as before.",
    }),

  activate_org_account(request) {
    const { person_id, email } = request.person("person_id");
    // Only the id is handed on, so the missing address has to be caught here.
    if (email) mailActivationLink(request.service, person_id);
  },

  teacher_transfer_into_org(request) {
    const teacher = request.person("person_id");
    // Of several schools only the first is named. With none there is nothing to say, so the
    // request is refused rather than sent with a gap.
    const [school] = taughtSchools(request.db, teacher.person_id);
    if (!school) throw overtaken(`${teacher.display_name} teaches at no school.`);
    return toAll([teacher], {
      subject: `Your account belongs to ${school.name} now`,
      text: "Your classes and all that is in them stay as they are.",
    });
  },

  teacher_welcome: welcomeAgain,
  parent_welcome: welcomeAgain,

  teacher_class_welcome(request) {
    const { class_id, class_name } = request.schoolClass;
    // Without a name, person() reads person_id_or_email, as it does for the other mails that call
    // it this way.
    return toAll([request.person()], {
      subject: `${class_name} is ready`,
      text: "Add your students, and show them how to sign in.",
      link: `${request.service.pageOrigin}/#/class/${class_id}`,
    });
  },

  class_parental_consent: (request) =>
    toAll([request.person()], {
      subject: `Please ask the families of ${request.schoolClass.class_name} for their consent`,
      text: "Children may only use Kivora when their parents agree.",
    }),

  nps_survey: (request) =>
    toAll([request.person()], {
      subject: "Would you recommend Kivora?",
      text: "How likely are you to recommend Kivora to a friend or colleague, from 0 to 10?",
    }),

  satisfaction_survey: (request) =>
    toAll([request.person()], {
      subject: "How do you like Kivora?",
      text: "How satisfied are you with Kivora, from 1 to 5?",
    }),

  parent_signup_need_approval: (request) =>
    toAll([request.person()], {
      subject: "Your child's teacher will let you in",
      text: "We have told the teacher that you would like to see your child's journal.",
    }),

  add_parent_to_class(request) {
    const parent = request.person("parent_id_or_email");
    const student = request.person("student_id_or_email");
    // The teacher may be left out, and the text then speaks of "A teacher". The parent and the
    // student must be given.
    const teacher = request.optionalPerson("teacher_id_or_email")?.display_name ?? "A teacher";
    // The mail tells the child's other parents, not the one who was let in. If that is the only
    // parent, the list is empty and the caller refuses the request.
    const others = parentsOf(request.db, student.person_id).filter(
      ({ person_id }) => person_id !== parent.person_id,
    );
    return toAll(others, {
      subject: `${parent.display_name} can now see ${student.display_name}'s journal`,
      text: `${teacher} has let ${parent.display_name} into ${request.schoolClass.class_name}.`,
    });
  },

  parent_needs_approval(request) {
    const { person_id: parentId, display_name } = request.person();
    // The join gives a row for each class of each child that the parent waits for: one child in
    // two classes makes two rows, and the teachers are asked for each.
    const waiting = request.db.all<{ classId: string; studentId: string }>(
      `SELECT class_id AS classId, child_id AS studentId FROM family JOIN class_student ON person_id = child_id
       WHERE parent_id = @parentId AND approved = 0`,
      { parentId },
    );
    if (!waiting.length) throw overtaken(`${display_name} waits for no teacher.`);
    for (const place of waiting) askTeachers(request.service, { parentId, ...place });
  },

  parent_connection_approved(request) {
    const parent = request.person("parent_id_or_email");
    tellLetIn(request.service, parent.person_id, request.person("student_id_or_email"));
  },

  // Goes to whoever asks, as the mail about an ended class does; the next one goes to a person
  // that the form names.
  org_archived: (request) =>
    toAll([request.staff], {
      subject: `${request.school.name} has left Kivora`,
      text: "The school's dashboard is closed. Its teachers keep their classes.",
    }),

  org_teacher_org_archived: (request) =>
    toAll([request.person()], {
      subject: `${request.school.name} has left Kivora`,
      text: "Your account is your own again. You keep your classes and all that is in them.",
    }),

  parent_access_enabled(request) {
    const { email } = request.person("parent_id_or_email");
    // The function takes the address itself, so a parent without one is passed over here.
    if (email) tellClassIsOpen(request.service, request.schoolClass.class_id, email);
  },

  password_updated(request) {
    // Decides the wording alone: with an administrator the text names who gave the password,
    // without one it warns the person. No password is changed here.
    const admin = request.optionalPerson("admin_id_or_email");
    return toAll([request.person()], {
      subject: "Your Kivora password was changed",
      text: admin
        ? `${admin.display_name} has given you a new password.`
        : "If this wasn't you, please choose a new one at once.",
    });
  },

  student_password_changed(request) {
    // Class, student and teacher are looked up before the call, so an unknown person ends the
    // request before any mail is made.
    tellPasswordChanged(
      request.service,
      request.schoolClass.class_id,
      request.person("student_id_or_email"),
      request.person("teacher_id_or_email").person_id,
    );
  },

  login_from_new_ip_notification: (request) =>
    toAll([request.person()], {
      subject: "Somebody signed in to your Kivora account from a new place",
      text:
        `${request.text("new_login_timestamp")}, from ${request.text("new_login_ip_address")}.\n` +
        "If this wasn't you, please change your password.",
    }),

  inactive_account_notification: (request) =>
    toAll([request.person()], {
      subject: "We haven't seen you for long",
      text: "Please sign in if you would like to keep your account.",
    }),
};

/**
 * Serves both welcome mails. It must stay a function declaration: the table above reads the name
 * while the module loads, when a const down here would not be set yet.
 */
function welcomeAgain(request: TestMailRequest): void {
  const { person_id, email } = request.person();
  if (email) welcome(request.service, person_id);
}

function teachersOf(db: Database, classId: string): Pick<PersonRow, "email">[] {
  return db.all(
    `SELECT email FROM class_teacher JOIN person USING (person_id)
     WHERE class_id = @classId`,
    { classId },
  );
}

/**
 * The id is selected along with the address so that add_parent_to_class can leave out the parent
 * it names.
 */
function parentsOf(db: Database, childId: string): Pick<PersonRow, "person_id" | "email">[] {
  return db.all(
    `SELECT person_id, email FROM connected_family JOIN person ON person_id = parent_id
     WHERE child_id = @childId`,
    { childId },
  );
}

/**
 * The column's name becomes part of the SQL, so its type allows just these two; only the id is
 * bound. Posts of a person need the join with item_person. Those of a class must do without it, or
 * a post with three children would count three times.
 */
function countPosts(db: Database, column: "class_id" | "person_id", id: string): number {
  const people = column === "person_id" ? "JOIN item_person USING (item_id)" : "";
  return db.count(`SELECT count(*) FROM item ${people} WHERE ${column} = @id AND is_listed = 1`, { id });
}
