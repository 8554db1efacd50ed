/*
 * Takes a post from its finished content to the sender, by way of preview, text, voice, students,
 * folders and skills. Moves forward that depend on the class go through #goOn, which loads it,
 * asks for the next step and has #goTo carry that out; moves back skip the loading or don't wait
 * for it. The step, the picks, the ticks and the voice belong to the shared post, and only the
 * student groups and the remembered text are held here. The editor is opened and closed in #goTo
 * alone.
 */
import { observableRef } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { classDataManager } from "../../console/data/class_data_manager";
import { accountStore } from "../../core/account/account_store";
import { APPROVAL_STATUS, ItemType } from "../../core/records/enums";
import type { StudentGroup } from "../../core/records/class_info";
import { ask, tell } from "../../design/dialogs/ask";
import { chooseMissingClass } from "./choose_class";
import type { EditorBridge, EditorContent } from "./editor_bridge";
import { firstStep, hasNoPages, stepAfter, stepAfterEditor, type NextStep } from "./next_step";
import { drawNote } from "./note_picture";
import type { PostInMaking } from "./post_in_making";
import type { PostSender } from "./post_sender";

/** From the finished drawing or note to the upload; stored posts begin here. */
export class FinishingSteps {
  /**
   * Only the reference is observed, so the list has to be replaced as a whole; a change inside it
   * would not be noticed.
   */
  @observableRef accessor studentGroups: readonly StudentGroup[] = [];
  #rememberedText = "";

  constructor(
    private readonly post: PostInMaking,
    private readonly editor: EditorBridge,
    private readonly sender: PostSender,
  ) {}

  /** Opens a stored post, or the copy of one. */
  async start(): Promise<void> {
    const { post } = this;
    post.enter("loading_item");
    await post.loadClass();
    if (post.isDisposed) return;
    const { unfinished } = post.attributes;
    const content = unfinished?.type === "canvas" ? { recoveredAutosaveData: unfinished.data } : {};
    // A copy with pages goes to the editor, anything else where firstStep says. The result of
    // loadClass isn't looked at here, so a post opens without its class too.
    const isTemplate = post.isNew && !hasNoPages(post.itemType);
    await this.#goTo(isTemplate ? "edit_drawing" : firstStep(post.situation), content);
  }

  /** A new post has its content. */
  async begin(itemType: ItemType): Promise<void> {
    const { post } = this;
    post.change({ primary_item_type: itemType });
    // Set before the step is decided; back also reads it to choose between the preview and the
    // editor.
    post.itemType = itemType;
    if (post.isCreating) post.track("loading_item");
    await this.#goOn(() => firstStep(post.situation));
  }

  /** Done or Save Draft in the editor, which waits until the post is on its way or the next step is there. */
  async finishDrawing(isDraft: boolean): Promise<void> {
    const { post } = this;
    // Read from left to right: a post that is being sent stops everything, and only a draft brings
    // the question.
    if (post.sending.isBusy || (isDraft && !(await this.#confirmDraft()))) return;
    // When this is false, somebody has been told what is missing. The draft mark is untouched and
    // the editor stays open for another try.
    if (!(await this.editor.collect())) return;
    post.change({ isDraft });
    if (post.isNew) await this.begin(ItemType.COLLECTION);
    else await this.#goOn(() => stepAfterEditor(post.situation));
  }

  /** Save Draft beside the check button of a note. */
  readonly saveDraft = async (): Promise<void> => {
    if (await this.#confirmDraft()) await this.#finishPreview(true);
  };

  async #finishPreview(isDraft: boolean): Promise<void> {
    const { post } = this;
    post.change({ isDraft });
    // Waited for, because #goOn can lead straight to the sender, which needs the picture of the
    // note as it reads now.
    if (post.itemType === ItemType.TEXT) await this.#drawNote();
    await this.#goOn(() => stepAfter("edit_item", post.situation));
  }

  async next(): Promise<void> {
    const { post } = this;
    const { step } = post;
    if (step === "edit_item") {
      await this.#finishPreview(false);
    } else if (step === "edit_text") {
      if (post.itemType !== ItemType.TEXT || this.hasNote()) post.enter("edit_item");
    } else if (step === "edit_audio") {
      // No new sound means an empty change, and the recording from before stays.
      post.change((await post.voice.take()) ?? {});
      post.enter("edit_item");
    } else if (step === "tag_students") {
      if (this.#hasTagged()) await this.#goOn(() => stepAfter(step, post.situation));
    }
  }

  /** The class's settings decide, so they must be there. */
  async #goOn(decide: () => NextStep): Promise<void> {
    // Without the class there is no move: the step stays, and another press tries again.
    if (!(await this.post.loadClass())) return;
    const step = decide();
    // The picks made in tag_students are what is about to be sent, so they aren't touched when
    // that step is left.
    if (this.post.step !== "tag_students") this.#tagOneself();
    await this.#goTo(step);
  }

  async #goTo(step: NextStep, content?: EditorContent): Promise<void> {
    if (step === "post" || step === "sign_up") {
      // "sign_up" becomes a sending too, once a missing class has been chosen. If none was,
      // nothing is sent and the step stays as it was.
      if (step === "post" || (await chooseMissingClass(this.post))) await this.sender.send();
      return;
    }
    if (step === "edit_drawing") this.editor.open(content);
    else this.editor.close();
    if (step === "tag_students") void this.#loadGroups();
    this.post.enter(step);
  }

  /** Students post their own work; everybody else chooses whose it is. */
  #tagOneself(): void {
    const { taggedStudents, attributes } = this.post;
    const self = attributes.studentId ?? accountStore.personId;
    // For a student the whole set becomes just themselves, whatever was in it. For other roles the
    // picks are left as they are.
    if (accountStore.currentRole === "student" && self) taggedStudents.replace([self]);
  }

  async #loadGroups(): Promise<void> {
    // A list that has arrived is kept for later visits; an empty one is asked for again.
    if (accountStore.currentRole === "student" || this.studentGroups.length) return;
    const groups = await orTell(classDataManager.getStudentGroups(this.post.classId));
    if (groups) this.studentGroups = groups;
  }

  #hasTagged(): boolean {
    const { taggedStudents, itemData } = this.post;
    const isStudent = accountStore.currentRole === "student";
    // With no picks, a teacher's finished post passes, since neither half of the bracket holds.
    // The same post as a draft doesn't, and a student's never does.
    if (taggedStudents.size || !(isStudent || itemData.isDraft)) return true;
    const message = "You must select at least one student name.";
    // The class is loaded again once the message is closed, so that a name added in the meantime
    // can turn up in the list.
    void tell({
      title: "Pick a Student",
      message: isStudent
        ? `${message} If your name isn't on the list, ask your teacher to add you to the class.`
        : message,
    }).then(() => this.post.loadClass());
    return false;
  }

  /** Who would look for the post in vain is named first. The device that a class shares shows no drafts. */
  async #confirmDraft(): Promise<boolean> {
    const { classInfo, itemData, itemUploadType } = this.post;
    // Only a change to a stored post can take it away from readers, so a new post or a copy has
    // none here.
    const readers = itemUploadType === "edit" ? itemData.readers : undefined;
    const isShared = classInfo.student_sign_in_mode_v2 === "class_code";
    const words = isShared ? this.#wordsOnSharedDevice() : undefined;
    // There are two reasons to ask, lost readers and the shared device; without either the draft
    // is saved with no question.
    if (!words && !readers) return true;
    const place = readers === "everybody" ? ", and it won't be on the class blog," : "";
    // For "everybody" this reads: Families won't see this post, and it won't be on the class blog,
    // until it is finished. For other readers the middle part drops out. On a shared device the
    // words about it follow, and their title wins.
    const hidden = readers && `Families won't see this post${place} until it is finished.`;
    return ask({
      title: words?.title ?? "Make This Post a Draft?",
      message: [hidden, words?.message].filter(Boolean).join(" "),
      ok: "Save Draft",
      tone: "NEUTRAL",
    });
  }

  #wordsOnSharedDevice(): { title: string; message: string } | undefined {
    const { currentRole } = accountStore;
    if (currentRole === "student") {
      // Whoever goes on with one has read it.
      if (this.post.itemData.approval_status === APPROVAL_STATUS.DRAFT) return undefined;
      return {
        title: "Your Draft Stays Here",
        message:
          "You can go on with it where you are signed in as yourself, as you are now. It isn't on the device that your class shares.",
      };
    }
    // Roles other than student and teacher get no words about the shared device, but can still be
    // asked because of readers.
    if (currentRole !== "teacher") return undefined;
    return {
      title: "Drafts Not Visible to Students",
      message:
        "Drafts are not visible to students in Class Code - Shared Device student sign in mode. To allow students to see drafts, switch to 1:1 or email sign in mode in class settings.",
    };
  }

  /* Words */

  hasNote(): boolean {
    // Trimmed only for the test: a note of mere spaces is refused, while the spaces around real
    // words stay in the post.
    if (this.post.itemData.text.trim()) return true;
    void tell({ message: "Your note is empty. Please type something before saving." });
    return false;
  }

  readonly editText = (): void => {
    this.#rememberedText = this.post.itemData.text;
    this.post.enter("edit_text");
  };

  /** Without what was written since. */
  async #leaveText(): Promise<void> {
    if (this.post.itemData.text !== this.#rememberedText) {
      const message = "Your text hasn't been saved. Are you sure you want to exit?";
      if (!(await ask({ message }))) return;
      // The post already holds the new words, so the ones remembered by editText are written over
      // them.
      this.post.change({ text: this.#rememberedText });
    }
    this.post.enter("edit_item");
  }

  /** Feeds show notes as pictures too. */
  async #drawNote(): Promise<void> {
    const { post } = this;
    const { picture, ...size } = await drawNote(post.itemData.text, post.usesKidNoteFont);
    post.change({ backgroundImageData: picture, main_image_size: size });
  }

  /* The voice */

  readonly recordVoice = async (): Promise<void> => {
    const message = "Are you sure you want to overwrite the current recording?";
    // The question comes only if there is something to overwrite. The old recording stays in the
    // post until next has taken a new one.
    if (!this.post.itemData.audio || (await ask({ message }))) this.post.enter("edit_audio");
  };

  readonly removeVoice = async (): Promise<void> => {
    if (!(await ask({ message: "Delete this recording?", ok: "Delete", tone: "DANGER" }))) return;
    this.post.change({ audio: null, audioTime: 0 });
  };

  /* The way back */

  /** To the step before, but from the post itself, where that means to leave. */
  async back(): Promise<void> {
    const { post } = this;
    // Where the content of this post is seen: the preview for kinds without pages, the editor for
    // the rest.
    const content = hasNoPages(post.itemType) ? "edit_item" : "edit_drawing";
    if (post.step === "edit_text") {
      await this.#leaveText();
    } else if (post.step === "edit_audio") {
      // Leaves without a question. Only the new sound is given up; the recording in the post isn't
      // changed here.
      post.voice.forget();
      post.enter("edit_item");
    } else if (post.step === "tag_students") {
      post.taggedStudents.clear();
      await this.#goTo(content);
    } else {
      // A student may have left the class since they were chosen.
      void post.loadClass();
      const { isStudent, isSharedDevice } = post.situation;
      // A student who isn't on a shared device has no step for students to return to and lands at
      // the content. Reloading the class isn't waited for, so the step changes at once.
      await this.#goTo(isStudent && !isSharedDevice ? content : "tag_students");
    }
  }
}
