/*
 * Lets a person tick roles and classes and hands the result to the caller as class and role pairs.
 * One ClassChoice, made by the dialog, is shared by the audience checkboxes, the class list and
 * the co-teacher switch: they read from it while rendering and write to it in their handlers, and
 * as observers they render again when it changes. The classes themselves come from classDirectory,
 * whose loading starts when the dialog opens. Pressing the button leads through confirm, which may
 * ask a question before it calls onChooseClasses.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useEffectEvent, useState } from "react";
import { Virtuoso } from "react-virtuoso";
import { ModalHeader } from "../../console/elements/modal_header";
import { Show } from "../../console/elements/show";
import { useEventTracking, withScreenTracking } from "../../core/tracking/tracking_context";
import { Alert } from "../../design/core/alert";
import { Button } from "../../design/core/button";
import { Checkbox } from "../../design/core/checkbox";
import { CloseButton } from "../../design/core/close_button";
import { Dialog, DialogActions, DialogContent } from "../../design/core/dialog";
import { joinClasses } from "../../design/core/join_classes";
import { Select } from "../../design/core/select";
import { Skeleton } from "../../design/core/skeleton";
import { Switch } from "../../design/core/switch";
import { ask } from "../../design/dialogs/ask";
import { t, Trans, type TextKey } from "../../strings";
import { ClassRecipientRole } from "../graphql/enums";
import { ClassAvatar } from "../people/avatars";
import { ALL_CLASSES, CLASS_ROLES, ClassChoice, isAdmin, mayStartWith, MY_CLASSES } from "./class_choice";
import styles from "./class_chooser_dialog.module.css";
import { classDirectory } from "./class_directory";
import { roleName, type ClassRoleKey, type DirectoryClass } from "./class_role_key";

interface ClassChooserDialogProps {
  /** Doesn't close the dialog. With co-teachers, the teachers of the classes are to be recipients, too. */
  onChooseClasses: (keys: ClassRoleKey[], addCoteachers: boolean) => void;
  onClose: () => void;
  isOpen?: boolean;
  /** For an announcement. */
  isClosedConversation?: boolean;
}

/**
 * Given to Virtuoso as the fixed height of an item, in pixels. It computes scroll positions from
 * this instead of measuring, so the row style has to produce the same height.
 */
const ROW_HEIGHT = 72;
/**
 * The co-teacher warning needs more than this: 10 co-teachers show none, 11 do.
 */
const MANY_TEACHERS = 10;

/** Chooses whole classes as recipients: their teachers, families or students. */
export const ClassChooserDialog = withScreenTracking("conversationGroupsDirectoryDialog")(
  observer(function ClassChooserDialog({
    onChooseClasses,
    onClose,
    isOpen = true,
    isClosedConversation = false,
  }: ClassChooserDialogProps) {
    // Made once for each mounted dialog. isClosedConversation is read only then, so a later change
    // of that prop doesn't reach the choice.
    const [choice] = useState(() => new ClassChoice(isClosedConversation));
    // An effect event, so that the effect below can call it without listing the choice as a
    // dependency.
    const open = useEffectEvent(() => {
      choice.startAnew();
      void classDirectory.all.ensure();
    });
    // Runs at mounting if the dialog is open then, and again whenever isOpen turns from false to
    // true. A dialog that stays mounted while closed thus begins with a new choice each time.
    useEffect(() => {
      if (isOpen) open();
    }, [isOpen]);
    return (
      <Dialog
        open={isOpen}
        onClose={onClose}
        fullWidth
        maxWidth="md"
        fillsPhones
        pageTitle={t("messaging:addClassesTitle")}
        paperClassName={styles.paper}
      >
        <ModalHeader title={t("messaging:addClassesTitle")}>
          <CloseButton instrument="clickCloseButton" onClick={onClose} />
        </ModalHeader>
        <DialogContent className={styles.content}>
          <Audience choice={choice} />
          <Classes choice={choice} />
          {isClosedConversation && <CoteacherSwitch choice={choice} />}
        </DialogContent>
        <DialogActions className={styles.actions}>
          <span className={styles.count}>{t("messaging:groupSelectedCount", { count: choice.count })}</span>
          <Button
            variant="contained"
            disabled={!choice.count}
            instrument="clickAddSelectedGroups"
            testId=":class-select-button"
            onClick={() => void confirm(choice, onChooseClasses)}
          >
            {t("messaging:addSelectedGroups")}
          </Button>
        </DialogActions>
      </Dialog>
    );
  }),
);

/**
 * Hands over the chosen keys, after a question if some of the choice is blocked. Neither way calls
 * onClose: closing after a choice is left to the caller.
 */
async function confirm(
  choice: ClassChoice,
  onChooseClasses: ClassChooserDialogProps["onChooseClasses"],
): Promise<void> {
  // Both lists are taken before the question, so what is handed over is what the question was
  // about.
  const { keys, blocked } = choice.outcome;
  if (blocked.length) {
    // A role can be blocked in several classes, and the set names it once. If families are blocked
    // in two classes and students in one of them, the three entries give two names.
    const rolesCannotMessage = [...new Set(blocked.map(({ role }) => roleName(role)))].join(", ");
    // Counts classes, not entries: the same three entries concern two class ids, so the count is
    // 2.
    const count = new Set(blocked.map(({ classFilter }) => classFilter.id)).size;
    const isSure = await ask({
      title: t("messaging:cannotMessageClassRolesTitle", { rolesCannotMessage, count }),
      message: t("messaging:cannotMessageClassRolesDetails", { rolesCannotMessage }),
      ok: t("common:continueButtonTitle"),
      isTracked: true,
    });
    // After a refusal nothing is handed over and the choice stays as it was, so the person can
    // change it and press the button again.
    if (!isSure) return;
  }
  onChooseClasses(keys, choice.addsCoteachers);
}

/**
 * `one` names a role in the notices about roles that are turned off. `counted` is translated with
 * a count, so that the word agrees with the number before it.
 */
const ROLE_NAMES = {
  TEACHER: { one: "common:teacherCapitalized", counted: "messaging:teacherRole" },
  FAMILY: { one: "common:familyCapitalized", counted: "messaging:familyMemberRole" },
  STUDENT: { one: "common:studentCapitalized", counted: "messaging:studentRole" },
} as const;

const namesOf = (roles: readonly ClassRecipientRole[]) =>
  roles.map((role) => t(ROLE_NAMES[role].one)).join(", ");

const Audience = observer(function Audience({ choice }: { choice: ClassChoice }) {
  const { trackEvent } = useEventTracking();
  // A role that is off everywhere has its checkbox disabled. One that is off only in some classes
  // gets a notice, but that alone doesn't disable it.
  const { rolesOffEverywhere, rolesOffSomewhere } = choice;
  return (
    <section className={styles.audience}>
      <h3 className={styles.step}>{t("messaging:selectAudienceStep")}</h3>
      <fieldset aria-label={t("messaging:selectAudienceStep")} className={styles.roles}>
        {CLASS_ROLES.map((role) => (
          <Checkbox
            key={role}
            label={roleName(role)}
            checked={choice.roles.includes(role)}
            disabled={!classDirectory.all.value || rolesOffEverywhere.includes(role)}
            testId={`:select-audience-${role.toLowerCase()}`}
            onChange={() => {
              trackEvent("clickSelectAudienceCheckbox");
              choice.toggleRole(role);
            }}
          />
        ))}
      </fieldset>
      {rolesOffSomewhere.length > 0 && (
        <Alert severity="info">
          {t("messaging:roleMessagingTurnedOffForSomeClasses", {
            rolesCannotMessage: namesOf(rolesOffSomewhere),
            count: rolesOffSomewhere.length,
          })}
        </Alert>
      )}
      {rolesOffEverywhere.length > 0 && (
        <Alert severity="info">
          {t("messaging:roleMessagingTurnedOffForAllClasses", {
            rolesCannotMessage: namesOf(rolesOffEverywhere),
            count: rolesOffEverywhere.length,
          })}
        </Alert>
      )}
    </section>
  );
});

/**
 * The first part is the value stored in choice.filter, the second the key of its label. Apart from
 * MY_CLASSES, the values are those that gradeLevel of a DirectoryClass takes, so they must not be
 * translated or reformatted.
 */
const GRADES: [filter: string, name: TextKey][] = [
  [MY_CLASSES, "common:myClasses"],
  ["Pre-K", "common:prekGrade"],
  ["K", "common:kGrade"],
  ["1", "common:firstGrade"],
  ["2", "common:secondGrade"],
  ["3", "common:thirdGrade"],
  ["4", "common:fourthGrade"],
  ["5", "common:fifthGrade"],
  ["6", "common:sixthGrade"],
  ["7", "common:seventhGrade"],
  ["8", "common:eigthGrade"],
  ["9", "common:ninthGrade"],
  ["10", "common:tenthGrade"],
  ["11", "common:eleventhGrade"],
  ["12", "common:twelfthGrade"],
  ["other", "common:otherGrade"],
];

const Classes = observer(function Classes({ choice }: { choice: ClassChoice }) {
  const { trackEvent } = useEventTracking();
  // Administrators get one more option in front. The spread makes a new array, which leaves the
  // shared GRADES unchanged.
  const filters: typeof GRADES = isAdmin() ? [[ALL_CLASSES, "common:allClasses"], ...GRADES] : GRADES;
  // The button for all classes works on the filtered list: it is disabled when the filter leaves
  // no class, and isAllChosen decides both its label and the mode that is tracked.
  const { visible, isAllChosen } = choice;
  return (
    <section className={styles.classes}>
      <div className={styles.heading}>
        <h3 className={styles.step}>{t("messaging:selectClassesStep")}</h3>
        <Select
          aria-label={t("messaging:selectClassesStep")}
          value={choice.filter}
          options={filters.map(([value, name]) => ({ value, label: t(name) }))}
          disabled={!classDirectory.all.value}
          testId=":class-filter-select"
          onChange={(filter) => {
            trackEvent("selectClassGradesFilter", { filter });
            // The select shows choice.filter, so this assignment is what changes both the shown
            // option and the list.
            choice.filter = filter;
          }}
        />
      </div>
      <Button
        className={styles.all}
        color="primary"
        disabled={!visible.length}
        instrument="clickUpdateAllClassSelection"
        eventProperties={{ mode: isAllChosen ? "unselectAll" : "selectAll" }}
        testId=":update-all-class-selection-btn"
        onClick={() => choice.toggleAll()}
      >
        {isAllChosen ? t("messaging:unselectAll") : t("messaging:selectAll")}
      </Button>
      <div data-testid=":directory-list-auto-sizer" className={styles.list}>
        <Show
          loaded={classDirectory.all}
          waiting={Array.from({ length: 8 }, (_, place) => (
            <EmptyRow key={place} />
          ))}
          isEmpty={() => !visible.length}
          empty={<p className={styles.none}>{t("messaging:noClasses")}</p>}
        >
          {() => (
            <Virtuoso
              data={choice.visible}
              fixedItemHeight={ROW_HEIGHT}
              computeItemKey={(_, { id }) => id}
              itemContent={(_, one) => <ClassRow choice={choice} shown={one} />}
            />
          )}
        </Show>
      </div>
    </section>
  );
});

/**
 * An observer of its own, because Virtuoso calls itemContent during its own rendering, where MobX
 * doesn't track reads for Classes. Without it, a tick could change the choice and leave the row
 * looking as before.
 */
const ClassRow = observer(function ClassRow({
  choice,
  shown,
}: {
  choice: ClassChoice;
  shown: DirectoryClass;
}) {
  return (
    <Checkbox
      className={styles.row}
      checked={choice.chosenIds.has(shown.id)}
      onChange={() => choice.toggleClass(shown)}
      testId=":class-list-selector"
      label={
        <>
          <ClassAvatar classInfo={shown} imageOnly altText="" />
          <span className={styles.words}>
            <span dir="auto" data-testid=":conversation-class-name" className={styles.name}>
              {shown.className}
            </span>
            <span className={styles.counts}>{countsOf(shown, choice)}</span>
          </span>
        </>
      }
    />
  );
});

/** "2 teachers, 18 family members, 21 students" */
function countsOf(shown: DirectoryClass, { isAnnouncement, knowsRoles }: ClassChoice): string | undefined {
  // Without known roles there is nothing to decide which counts belong here, so the line under the
  // class name stays empty.
  if (!knowsRoles) return undefined;
  const counts = {
    TEACHER: shown.teacherIdsCount,
    FAMILY: shown.familyIdsCount,
    STUDENT: shown.studentIdsCount,
  };
  // An announcement lists each role in CLASS_ROLES, a conversation only those that pass
  // mayStartWith. With counts of 2, 18 and 21 and students not passing, the 21 is left out and two
  // parts are joined.
  return CLASS_ROLES.filter((role) => isAnnouncement || mayStartWith(shown, role))
    .map((role) => {
      // A count that the service didn't send is shown as 0.
      const count = counts[role] ?? 0;
      // The count is used twice: inside to choose the form of the role's word, outside to put the
      // number beside that word.
      return t("messaging:roleCountDisplay", { count, roleString: t(ROLE_NAMES[role].counted, { count }) });
    })
    .join(", ");
}

/**
 * Stands in for a class while the directory loads. It uses the row style of ClassRow, so the list
 * keeps its shape when the classes arrive.
 */
function EmptyRow() {
  return (
    <div className={styles.row}>
      <Checkbox disabled aria-hidden />
      <Skeleton variant="rect" width={40} height={40} animation={false} />
      <Skeleton width="60%" />
    </div>
  );
}

const CoteacherSwitch = observer(function CoteacherSwitch({ choice }: { choice: ClassChoice }) {
  // Kept here and not in the choice, so startAnew doesn't reset it. Once closed, the warning stays
  // away while this component is mounted, even if the switch is turned off and on or the count
  // grows.
  const [isWarningClosed, setWarningClosed] = useState(false);
  const { addsCoteachers, coteacherCount } = choice;
  return (
    <div className={styles.coteachers}>
      {addsCoteachers && coteacherCount > MANY_TEACHERS && !isWarningClosed && (
        <Alert
          severity="error"
          icon={false}
          closeText={t("common:closeModal")}
          onClose={() => setWarningClosed(true)}
        >
          <Trans
            i18nKey="messaging:addCoteachers.warning"
            values={{ count: coteacherCount }}
            components={{ 0: <strong /> }}
          />
        </Alert>
      )}
      <div className={joinClasses(styles.coteacherBox, addsCoteachers && styles.on)}>
        <Switch
          className={styles.coteacherSwitch}
          label={t("messaging:addCoteachers.message")}
          checked={addsCoteachers}
          onChange={(_, checked) => (choice.addsCoteachers = checked)}
        />
      </div>
    </div>
  );
});
