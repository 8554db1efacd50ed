/*
 * Carries a post through what follows its content: preview, text, voice, students, folders and
 * skills, then the upload. A move forward that depends on the class passes through #goOn, which
 * loads the class, asks for the next step and leaves the rest to #goTo; that one opens or closes
 * the editor and enters the step. The way back calls #goTo directly or enters a step itself. The
 * post's data, its step and the tagged students live in the maker, so the maker must exist first.
 */
import { runInAction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { classDataManager } from "../../console/data/class_data_manager";
import { accountStore } from "../../core/account/account_store";
import { ItemType } from "../../core/records/enums";
import type { SkillAssessment } from "../../core/records/item";
import { ask, tell } from "../../design/dialogs/ask";
import type { EditorContent } from "./editor_bridge";
import { firstStep, hasNoPages, stepAfter, stepAfterEditor, type NextStep } from "./next_step";
import { drawNote } from "./note_picture";
import type { PostMaker } from "./post_maker";
import { signUp } from "./sign_up";
import { VoiceClip } from "./voice_clip";

export interface PostTicks {
  folders: string[];
  skills: SkillAssessment[];
}

/** From the finished drawing or note to the upload; stored posts begin here. */
export class EditSteps {
  readonly voice = new VoiceClip();
  /** What is ticked in the step for folders and skills, also while somebody looks at an earlier one. */
  readonly ticks: PostTicks = { folders: [], skills: [] };
  /**
   * The text as it was on entering edit_text; back compares with it and restores it.
   */
  #rememberedText = "";

  constructor(private readonly maker: PostMaker) {}

  /** Opens a stored post, or the copy of one. */
  async start(): Promise<void> {
    const { maker } = this;
    maker.enter("loading_item");
    await maker.loadClass();
    if (maker.isDisposed) return;
    const { unfinished } = maker.attributes;
    const content = unfinished?.type === "canvas" ? { recoveredAutosaveData: unfinished.data } : {};
    const { itemUploadType, originalItemType } = maker.situation;
    // A copy that has pages opens in the editor at once. A copied note and a stored post begin
    // where firstStep says.
    const isTemplate = itemUploadType === "new" && !hasNoPages(originalItemType);
    // This goes past #goOn, so a class that could not be loaded doesn't keep the post from
    // opening, and the tagged students are left alone.
    await this.#goTo(isTemplate ? "edit_drawing" : firstStep(maker.situation), content);
  }

  /** A new post has its content. */
  async begin(itemType: ItemType): Promise<void> {
    const { maker } = this;
    maker.change({ primary_item_type: itemType });
    // Both kinds are set before firstStep is asked. The original one later tells #content whether
    // the way back leads to the preview or to the drawing.
    runInAction(() => (maker.originalItemType = maker.currentItemType = itemType));
    if (maker.isCreating) maker.track("loading_item");
    await this.#goOn(() => firstStep(maker.situation));
  }

  /** Done or Save Draft in the editor, which waits until the post is on its way or the next step is there. */
  async finishDrawing(isDraft: boolean): Promise<void> {
    const { maker } = this;
    // The busy test comes first, so a second press while the post is being sent doesn't bring up
    // the question again.
    if (maker.sender.isBusy || (isDraft && !(await this.#confirmDraft()))) return;
    if (!(await maker.editor.collect(maker.keepDrawing, maker.isStoredPostDeleted))) return;
    // Written only once the pages are taken over: a declined question or a failed collect leaves
    // the draft mark as it was.
    maker.change({ isDraft });
    if (maker.isNew) await this.begin(ItemType.COLLECTION);
    else await this.#goOn(() => stepAfterEditor(maker.situation));
  }

  /** Save Draft beside the check button of a note. */
  readonly saveDraft = async (): Promise<void> => {
    if (await this.#confirmDraft()) await this.#finishPreview(true);
  };

  async #finishPreview(isDraft: boolean): Promise<void> {
    const { maker } = this;
    maker.change({ isDraft });
    // The picture must be in the post before #goOn, because the next step may be the upload
    // itself.
    if (maker.currentItemType === ItemType.TEXT) await this.#drawNote();
    await this.#goOn(() => stepAfter("edit_item", maker.situation));
  }

  async next(): Promise<void> {
    const { maker, voice } = this;
    const step = maker.modalState;
    if (step === "edit_item") {
      await this.#finishPreview(false);
    } else if (step === "edit_text") {
      // Only a note needs words; the text of any other post may be empty.
      if (maker.currentItemType !== ItemType.TEXT || this.hasNote()) maker.enter("edit_item");
    } else if (step === "edit_audio") {
      // When take gives nothing, the empty change leaves the earlier recording in place.
      maker.change((await voice.take()) ?? {});
      maker.enter("edit_item");
    } else if (step === "tag_students") {
      if (this.#hasTagged()) await this.#goOn(() => stepAfter(step, maker.situation));
    }
  }

  /** What was chosen in the step for folders and skills. */
  readonly prepareAndUpload = (folderTags: string[], checkedSkillIds: SkillAssessment[]): Promise<void> =>
    this.maker.sender.send({ folderTags, checkedSkillIds });

  /** The class's settings decide, so they must be there. */
  async #goOn(decide: () => NextStep): Promise<void> {
    if (!(await this.maker.loadClass())) return;
    // Callers pass a function so that the step is decided after the class is there. Without a
    // class the post stays where it is.
    const step = decide();
    // Coming from tag_students the picks have just been made and must last; from any other step
    // they are set anew.
    if (this.maker.modalState !== "tag_students") this.#tagOneself();
    await this.#goTo(step);
  }

  async #goTo(step: NextStep, content?: EditorContent): Promise<void> {
    const { maker } = this;
    if (step === "post") {
      await maker.sender.send();
      return;
    }
    if (step === "sign_up") {
      await signUp(maker);
      return;
    }
    if (step === "edit_drawing") maker.openEditor(content);
    else maker.editor.close();
    // Not awaited: the step is entered at once, and the groups join it when they arrive.
    if (step === "tag_students") void this.#loadGroups();
    maker.enter(step);
  }

  /** Students post their own work; everybody else chooses whose it is. */
  #tagOneself(): void {
    const { taggedStudents, attributes } = this.maker;
    const self = attributes.currentUserId ?? accountStore.personId;
    runInAction(() => {
      // Cleared for every role, so a teacher who goes on from the preview begins with no picks.
      taggedStudents.clear();
      if (accountStore.currentRole === "student" && self) taggedStudents.add(self);
    });
  }

  async #loadGroups(): Promise<void> {
    // Groups once loaded are kept; after an empty or failed answer they are asked for again at the
    // next visit.
    if (accountStore.currentRole === "student" || this.maker.studentGroups.length) return;
    const groups = await orTell(classDataManager.getStudentGroups(this.maker.classId));
    if (groups) runInAction(() => (this.maker.studentGroups = groups));
  }

  #hasTagged(): boolean {
    const { taggedStudents, itemData } = this.maker;
    const isStudent = accountStore.currentRole === "student";
    // Without picks a teacher may go on with a finished post, as neither half of the bracket is
    // true. With isDraft set it becomes true and the message follows. A student needs a pick in
    // both cases.
    if (taggedStudents.size || !(isStudent || itemData.isDraft)) return true;
    const message = "You must select at least one student name.";
    void tell({
      title: "Pick a Student",
      message: isStudent
        ? `${message} If your name isn't on the list, ask your teacher to add you to the class.`
        : message,
    });
    return false;
  }

  /** Students who share a device would never find the draft. */
  async #confirmDraft(): Promise<boolean> {
    const { currentRole } = accountStore;
    const mode = this.maker.classInfo.student_sign_in_mode_v2;
    if (currentRole !== "teacher" || mode !== "class_code") return true;
    return ask({
      title: "Drafts Not Visible to Students",
      message:
        "Drafts are not visible to students in Class Code - Shared Device student sign in mode. To allow students to see drafts, switch to 1:1 or email sign in mode in class settings.",
      ok: "Save Draft",
      tone: "NEUTRAL",
    });
  }

  /* Words */

  hasNote(): boolean {
    // Spaces and line breaks alone count as empty. The message is given here, so callers only have
    // to stop.
    if (this.maker.itemData.text.trim()) return true;
    void tell({ message: "Your note is empty. Please type something before saving." });
    return false;
  }

  readonly editText = (): void => {
    this.#rememberedText = this.maker.itemData.text;
    this.maker.enter("edit_text");
  };

  readonly setText = (text: string): void => this.maker.change({ text });

  /** Feeds show notes as pictures too. */
  async #drawNote(): Promise<void> {
    const { maker } = this;
    const { picture, ...size } = await drawNote(maker.itemData.text, maker.usesKidNoteFont);
    maker.change({ backgroundImageData: picture, main_image_size: size });
  }

  /* The voice */

  readonly recordVoice = async (): Promise<void> => {
    const { maker } = this;
    const message = "Are you sure you want to overwrite the current recording?";
    // Entering the step doesn't touch the old recording; it is replaced when next takes the new
    // one, so going back keeps it.
    if (!maker.itemData.audio || (await ask({ message }))) maker.enter("edit_audio");
  };

  readonly removeVoice = async (): Promise<void> => {
    if (!(await ask({ message: "Delete this recording?", ok: "Delete", tone: "DANGER" }))) return;
    this.maker.change({ audio: null, audioTime: 0 });
  };

  /* The way back */

  async back(skipQuestion: boolean): Promise<void> {
    const { maker, voice } = this;
    const { text } = maker.itemData;
    switch (maker.modalState) {
      case "edit_text":
        if (text !== this.#rememberedText) {
          const message = "Your text hasn't been saved. Are you sure you want to exit?";
          if (!(await ask({ message }))) return;
          // The typed words are in the post already, so leaving without them means writing the old
          // ones back.
          this.setText(this.#rememberedText);
        }
        maker.enter("edit_item");
        break;
      case "edit_audio":
        if (voice.hasSound && !(await confirmLoss())) return;
        voice.forget();
        maker.enter("edit_item");
        break;
      case "edit_drawing":
        if (skipQuestion || (await confirmLoss())) await this.#discard();
        break;
      case "tag_students":
        runInAction(() => maker.taggedStudents.clear());
        await this.#goTo(this.#content());
        break;
      case "tag_folders": {
        const { isStudent, isSharedDevice } = maker.situation;
        // A student who isn't on a shared device skips the step for students on the way back and
        // returns to the content. Everybody else gets to see the picks again.
        await this.#goTo(isStudent && !isSharedDevice ? this.#content() : "tag_students");
        break;
      }
      default:
        // Here are the preview and the steps not named above: a new post starts over, a stored one
        // just closes its screen.
        if (maker.isNew) await maker.startOver(skipQuestion);
        else maker.attributes.closeScreenFn();
    }
  }

  #content(): NextStep {
    return hasNoPages(this.maker.originalItemType) ? "edit_item" : "edit_drawing";
  }

  async #discard(): Promise<void> {
    const { maker } = this;
    if (maker.isNew) {
      await maker.startOver(true);
      return;
    }
    // Waited for, so the maker is released and the screen closed only after the keeper has
    // finished removing.
    await maker.keeper.remove();
    maker.release();
    maker.attributes.closeScreenFn(true);
  }
}

const confirmLoss = () =>
  ask({
    title: "Delete unsaved changes?",
    message: "Are you sure you want to lose your changes?",
    ok: "X Delete",
    tone: "DANGER",
  });
