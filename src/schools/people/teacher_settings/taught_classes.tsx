/*
 * Lists the classes that a teacher has at a school and, in a second step, those that they don't
 * have yet. Both steps build a ClassMembership from the same settings, which says how classes are
 * read, added and taken away. A change goes to the service first, and its reply is merged into the
 * settings, from which the lists get the teacher's classes again.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { ClassMembership, CurrentClasses, OtherClasses } from "../../../classes";
import type { TeacherSettings } from "../../../console/account/teacher_settings";
import { orTell } from "../../../console/alerts/or_tell";
import { Show } from "../../../console/elements/show";
import { post } from "../../../core/api/request";
import type { AccountInfo } from "../../../core/records/account_settings";
import type { ClassTeacherChange } from "../../../core/records/classes";
import { accountStore } from "../../../core/account/account_store";
import { ask, flash } from "../../../design/dialogs/ask";
import { isolated } from "../../../strings";

type Props = { settings: TeacherSettings };

function choiceFor({ orgId, userInfo, accountSettingsData, merge }: TeacherSettings): ClassMembership {
  return new ClassMembership({
    orgId: orgId!,
    // A function and not a fixed list, so that a read after a merge finds the new classes. A
    // teacher without the field has none.
    ids: () => userInfo.teaches_ids ?? [],
    // With two or more teachers the class may be left without a question; with one, the person is
    // asked who takes over.
    mayLeave: async ({ class_name, currentTeachers }) =>
      currentTeachers.length > 1 || askAboutLastTeacher(userInfo, class_name),
    async change(class_id, isAdded) {
      const path = isAdded ? "/api/org/add_teacher_to_class" : "/api/class/remove_teacher";
      const params = { org_id: orgId, teacher_id: userInfo.person_id, class_id };
      const reply = await orTell(post<ClassTeacherChange>(path, params));
      // After a failure neither the settings nor the edited mark change, and false tells the
      // caller so.
      if (!reply) return false;
      accountSettingsData.settingsEdited = true;
      // A reply without a teacher merges nothing.
      merge(reply.teacher ?? {});
      if (isAdded) void flash("Teacher Added To Class", 1000);
      return true;
    },
  });
}

/** No class is without a teacher: whoever takes out the last one takes over. Nobody takes over from themselves. */
function askAboutLastTeacher({ person_id, display_name }: AccountInfo, className: string): Promise<boolean> {
  // The user can't be the one to take over when removing themselves, nor does an account for which
  // isAdmin() holds, so the text then names another administrator. Otherwise it says "you".
  const isOther = person_id === accountStore.personId || accountStore.isAdmin();
  const name = isolated(display_name);
  return ask({
    title: `Remove ${name} from class?`,
    message: `${name} will no longer have access to this class.\n\nWe require at least one teacher per class. As a result, ${isOther ? "another administrator" : "you"} will be added as a teacher on ${isolated(className)}.`,
    ok: "Remove Teacher",
    tone: "DANGER",
  });
}

/** A step of a teacher's settings: the classes of the school that they teach. */
export const TaughtClasses = observer(function TaughtClasses({ settings }: Props) {
  // The membership is made once per mounted step. Both steps make their own, but share the
  // teacher's classes through the settings.
  const [choice] = useState(() => choiceFor(settings));
  return (
    <Show loaded={choice.school}>
      {() =>
        choice.current.length ? (
          <CurrentClasses choice={choice} />
        ) : (
          <p>
            This teacher is not currently teaching any classes in your school. To add classes for this
            teacher, go back and choose the "Add Classes" option.
          </p>
        )
      }
    </Show>
  );
});

/** The step after it: the other ones. */
export const UntaughtClasses = observer(function UntaughtClasses({ settings }: Props) {
  // This step lists the remaining classes, so it is empty exactly when none are left to add.
  const [choice] = useState(() => choiceFor(settings));
  return (
    <Show loaded={choice.school}>
      {() =>
        choice.others.length ? (
          <OtherClasses choice={choice} />
        ) : (
          <p>
            There are currently no classes in your school that {settings.userInfo.display_name} is not
            teaching.
          </p>
        )
      }
    </Show>
  );
});
