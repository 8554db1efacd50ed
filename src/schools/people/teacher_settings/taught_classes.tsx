import { observer } from "mobx-react-lite";
import { useState } from "react";
import { ClassMembership, CurrentClasses, OtherClasses } from "../../../classes";
import type { TeacherSettings } from "../../../console/account/teacher_settings";
import { orTell } from "../../../console/alerts/or_tell";
import { Show } from "../../../console/elements/show";
import { post } from "../../../core/api/request";
import type { ClassTeacherChange } from "../../../core/records/classes";
import { flash } from "../../../design/dialogs/ask";

type Props = { settings: TeacherSettings };

function choiceFor({ orgId, userInfo, accountSettingsData, merge }: TeacherSettings): ClassMembership {
  return new ClassMembership({
    orgId: orgId!,
    ids: () => userInfo.teaches_ids ?? [],
    async change(class_id, isAdded) {
      const path = isAdded ? "/api/org/add_teacher_to_class" : "/api/class/remove_teacher";
      const params = { org_id: orgId, teacher_id: userInfo.person_id, class_id };
      const reply = await orTell(post<ClassTeacherChange>(path, params));
      if (!reply) return false;
      accountSettingsData.settingsEdited = true;
      merge(reply.teacher ?? {});
      if (isAdded) void flash("Teacher Added To Class", 1000);
      return true;
    },
  });
}

/** A step of a teacher's settings: the classes of the school that they teach. */
export const TaughtClasses = observer(function TaughtClasses({ settings }: Props) {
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
