/*
 * Draws the page that sets an activity's lesson type and, for a lesson container, the activities
 * inside it. Their membership and order live in `edited.contained_prompt_ids`; `model.contained`
 * merely holds the records by id for drawing the rows, so it may know activities that are no
 * longer listed. Adding one opens a small dialog that turns a pasted link into an id, fetches the
 * activity and closes with it, after which the list is extended. As on the other pages, the
 * changes stay in the model until the whole dialog is saved.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import type { ApiError } from "../../core/api/api_error";
import type { Activity, LessonType } from "../../core/records/activity";
import { inNewTab } from "../../core/utils/open_url";
import { getAdjustedImageUrl } from "../../core/utils/resizable_image_url";
import { Button } from "../../design/core/button";
import { DialogActions, DialogContent, DialogTitle } from "../../design/core/dialog";
import { IconButton } from "../../design/core/icon_button";
import { Select } from "../../design/core/select";
import { TextField } from "../../design/core/text_field";
import { useOneAtATime } from "../../core/utils/one_at_a_time";
import { openDialog, type OpenDialog } from "../../design/dialogs/open_dialog";
import { Close } from "../../design/icons/close";
import { moveEntry } from "../../design/inputs/sortable";
import { SortableList } from "../../design/inputs/sortable_list";
import { getActivityById } from "../../console/data/activities";
import styles from "./editorial.module.css";
import type { EditorialSettings } from "./editorial_settings";
import { findActivityId } from "./search_keywords";

/** Whether an activity is a lesson, or part of one; and what a lesson holds, in order. */
export const LessonContainer = observer(function LessonContainer({ model }: { model: EditorialSettings }) {
  const { lesson_type, contained_prompt_ids: ids = [] } = model.edited;
  const lesson = model.settings.container_prompt;
  // Decided by what it holds, not by `lesson_type`: a container that is still empty does not
  // count, so its type can be changed back.
  const isLesson = ids.length > 0;
  // With activities inside, just the container type can be chosen; inside another lesson, just the
  // two lesson parts; with neither, normal or container. A lesson must therefore be emptied before
  // it can become a normal activity again.
  const options = [
    { value: "normal", label: "Default (normal activity)", disabled: isLesson || Boolean(lesson) },
    { value: "lesson_container", label: "Lesson Container", disabled: Boolean(lesson) },
    { value: "lesson_activity", label: "Student Activity inside a Lesson", disabled: isLesson || !lesson },
    {
      value: "lesson_instruction",
      label: "Instructional Content Block inside a Lesson",
      disabled: isLesson || !lesson,
    },
  ];
  const add = async () => {
    const activity = await openDialog<Activity>((dialog) => <AddActivity dialog={dialog} />, {
      name: "addToLesson",
      maxWidth: "xs",
      fullWidth: true,
    }).result;
    // Leaving the dialog without an activity changes nothing.
    if (!activity) return;
    // The record goes in before its id, so that the new row finds a name and picture when it is
    // drawn. For an activity already listed, this still replaces the old record with the one just
    // fetched.
    model.contained.set(activity.prompt_id, activity);
    // Once is enough, also when it is added again.
    if (!ids.includes(activity.prompt_id))
      model.change({ contained_prompt_ids: [...ids, activity.prompt_id] });
  };
  // Having no lesson type is null in the settings but "normal" in the select, so the value is
  // translated both ways. The list below follows the chosen type rather than `isLesson`; otherwise
  // an empty container would never offer its Add button.
  return (
    <div className={styles.fields}>
      <Select
        fullWidth
        label="Lesson Type:"
        options={options}
        value={lesson_type || "normal"}
        onChange={(type) => model.change({ lesson_type: type === "normal" ? null : (type as LessonType) })}
      />
      {lesson && <p>This activity is inside "{lesson.name}"</p>}
      {lesson_type === "lesson_container" && (
        <>
          <h3>Activities Inside This Lesson:</h3>
          <SortableList
            entries={ids}
            idOf={(id) => id}
            onMove={(from, to) => model.change({ contained_prompt_ids: moveEntry(ids, from, to) })}
          >
            {(id, index) => (
              <LessonRow
                activity={model.contained.get(id)}
                index={index}
                onRemove={() => model.change({ contained_prompt_ids: ids.filter((other) => other !== id) })}
              />
            )}
          </SortableList>
          <Button variant="outlined" onClick={() => void add()}>
            Add Activity
          </Button>
        </>
      )}
    </div>
  );
});

/**
 * Published wins over staged when both audiences are set. Anything else, including an activity
 * without audiences, reads as not published.
 */
function stateOf({ library_audiences }: Activity): string {
  const audiences: readonly string[] = library_audiences?.objects ?? [];
  if (audiences.includes("kivora_content")) return "Published";
  return audiences.includes("kivora_content_staging") ? "Staged" : "Not Published";
}

function LessonRow({
  activity,
  index,
  onRemove,
}: {
  /**
   * Undefined when the map has no record for the id. The row then still shows its number and the
   * remove button, so the entry can be taken out.
   */
  activity?: Activity;
  /**
   * Counted from zero; the row shows one more.
   */
  index: number;
  onRemove: () => void;
}) {
  const picture = activity?.preview_item?.main_image_resize_key;
  return (
    <>
      <strong>{index + 1}</strong>
      {picture && <img src={getAdjustedImageUrl(picture, 200, 200)} alt="" className={styles.thumbnail} />}
      <span className={styles.name} dir="auto">
        {activity?.name}
      </span>
      {activity && <small>{stateOf(activity)}</small>}
      <IconButton aria-label="Remove Activity" onClick={onRemove}>
        <Close size={20} />
      </IconButton>
    </>
  );
}

/**
 * Closes with a fetched activity or is dismissed; a bad link or a failed request leaves it open
 * with a message under the field. Enter goes through the same `run` as the button, because a
 * disabled button does not stop the key.
 */
function AddActivity({ dialog }: { dialog: OpenDialog<Activity> }) {
  const [link, setLink] = useState("");
  const [error, setError] = useState("");
  const { isBusy, run } = useOneAtATime();
  const add = async () => {
    // Exactly one id must be found: a text with two ids, even the same one twice, is refused like
    // a text with none.
    const promptId = findActivityId(link);
    if (!promptId) {
      setError(
        link.trim() ? "That doesn't look like a valid activity link" : "Please paste in an activity link",
      );
      return;
    }
    try {
      dialog.close(await getActivityById(promptId));
    } catch (failure) {
      // The cast checks nothing at run time, hence the test that `uiTitle` really is a text before
      // it is preferred to `message`.
      const { uiTitle, message } = failure as ApiError;
      setError(`Could not fetch activity: ${typeof uiTitle === "string" ? uiTitle : message}`);
    }
  };
  return (
    <>
      <DialogTitle>Add Activity to Lesson</DialogTitle>
      <DialogContent>
        <p>
          <a {...inNewTab("#/activities/library?my_library")}>Open My Library in a new tab</a>, find the
          activity you want to add, copy the link to that activity, then paste it in the box below
        </p>
        <TextField
          fullWidth
          autoFocus
          label="Activity Link"
          value={link}
          error={Boolean(error)}
          helperText={error}
          onChange={({ target }) => {
            setLink(target.value);
            // The message was about the previous text, so it goes as soon as that changes.
            setError("");
          }}
          onKeyDown={({ key }) => key === "Enter" && void run(add)}
        />
      </DialogContent>
      <DialogActions>
        <Button variant="outlined" onClick={() => dialog.dismiss()}>
          Cancel
        </Button>
        <Button variant="contained" disabled={isBusy} onClick={() => void run(add)}>
          Add
        </Button>
      </DialogActions>
    </>
  );
}
