import { observable, runInAction } from "mobx";
import { accountStore } from "../../core/account/account_store";
import { get, post, type RequestOptions } from "../../core/api/request";
import type { RecordList } from "../../core/records/account";
import { ClassSignInMode } from "../../core/records/enums";
import type {
  ClassFolder,
  ClassInfo,
  FolderInput,
  StudentGroup,
  StudentRecord,
  StudentsFilter,
} from "../../core/records/class_info";
import { LastReply } from "./last_reply";
import { RecordCache, type Renewal } from "./record_cache";
import { showSiteError } from "./site_error";

/** A class, with what the console's screens note on it. */
export interface CachedClass extends ClassInfo {
  /** Posts in the class's feed. */
  totalItemCount?: number;
}

/**
 * The classes that screens have asked for. After an edit a screen changes the cached record too, so that all others
 * follow. Promises reject with an `ApiError`, and tell nobody.
 */
class ClassDataManager {
  /**
   * They grow when somebody here has changed who is in a class or a group, or the numbers of their posts: whoever lists
   * them asks anew.
   */
  readonly versions = observable({ students: 0, groups: 0 });
  readonly #classes = new RecordCache<Partial<CachedClass>>({ onFailure: showSiteError });
  readonly #studentsFilter = new LastReply<StudentsFilter>();
  readonly #studentGroups = new LastReply<StudentGroup[]>();

  /* Classes */

  /** What is known of it. Once it has come, it has its `class_id`. */
  get(classId: string): Partial<CachedClass> {
    return this.#classes.peek(classId) ?? {};
  }

  /** For who shows it with `get`, and doesn't wait. */
  bring(classId: string): void {
    this.#classes.bring(classId, () => loadClass(classId));
  }

  load(classId: string, renewal?: Renewal): Promise<CachedClass> {
    return this.#classes.load(classId, () => loadClass(classId), renewal) as Promise<CachedClass>;
  }

  /** Behind what is known, which serves until an answer comes: a tab may be open since yesterday. */
  renew(classId: string): void {
    if (!this.get(classId).class_id) return;
    const load = () => loadClass(classId, { movesNobody: true });
    this.#classes.load(classId, load, { fresh: true }).catch(() => {});
  }

  async loadWithItemCount(classId: string): Promise<{ classInfo: CachedClass; itemCount: number }> {
    const classInfo = await this.load(classId);
    if (classInfo.totalItemCount === undefined) {
      try {
        const { item_count } = await loadStudentsFilter({ class_id: classId });
        classInfo.totalItemCount = item_count;
      } catch (error) {
        showSiteError(error);
        throw error;
      }
    }
    return { classInfo, itemCount: classInfo.totalItemCount! };
  }

  /** After an edit, so that all screens follow. */
  updateClassInfo(classId: string, changes: Partial<CachedClass>): void {
    this.#change(classId, (info) => Object.assign(info, changes));
  }

  deleteClass(classId: string): void {
    this.#classes.drop(classId);
  }

  /** With accounts of their own, not with a code of the class. */
  isClassEmailSignIn(classId: string): boolean {
    const { class_id, student_sign_in_mode_v2: mode } = this.get(classId);
    return (
      Boolean(class_id) &&
      mode !== ClassSignInMode.CLASS_CODE_SHARED_DEVICE &&
      mode !== ClassSignInMode.CLASS_CODE_SINGLE_DEVICE
    );
  }

  /** Answers the class as it is then. */
  async edit(classId: string, params: object): Promise<ClassInfo> {
    const reply = await post<{ class: ClassInfo }>("/api/class/edit", { class_id: classId, ...params });
    this.updateClassInfo(classId, reply.class);
    // The sample student has come or gone.
    if ("sample_student_enabled" in params) this.noteStudentsChange();
    return reply.class;
  }

  /* Students and teachers */

  noteStudentsChange(): void {
    this.#studentsFilter.clear();
    this.versions.students++;
  }

  async getStudents(classId: string): Promise<{ students: RecordList<StudentRecord> }> {
    const reply = await get<{ students: RecordList<StudentRecord> }>("/api/class/students", {
      class_id: classId,
    });
    this.#change(classId, (info) => (info.students = reply.students));
    return reply;
  }

  getStudent(classId?: string | null, personId?: string | null): StudentRecord | null {
    return findPerson(classId && this.get(classId).students, personId);
  }

  addStudent(classId: string, student: StudentRecord): void {
    this.#change(classId, (info) => {
      info.students ??= { objects: [] };
      // A list that was read since they were added has them already.
      removePerson(info.students, student.person_id);
      info.students.objects.push(student);
    });
    this.noteStudentsChange();
  }

  removeStudent(classId: string, personId: string): void {
    this.#change(classId, ({ students }) => removePerson(students, personId));
    this.noteStudentsChange();
  }

  removeTeacher(classId: string, personId: string): void {
    this.#change(classId, ({ teachers }) => removePerson(teachers, personId));
  }

  /** After a change that the service has taken. */
  editLocalStudent(classId: string, personId: string, changes: Partial<StudentRecord>): void {
    const student = this.getStudent(classId, personId);
    if (student) runInAction(() => Object.assign(student, changes));
    this.noteStudentsChange();
  }

  /* Filters, groups and folders */

  /** Whom the feed can be narrowed to. The feed of posts that wait for approval has numbers of its own. */
  getStudentsFilterInfo(classId: string, isApprovalFeed = false, renewal?: Renewal): Promise<StudentsFilter> {
    const params = { class_id: classId, is_approval_feed: isApprovalFeed };
    const load = async () => {
      const reply = await loadStudentsFilter(params);
      if (!isApprovalFeed) this.#change(classId, (info) => (info.totalItemCount = reply.item_count));
      return reply;
    };
    return this.#studentsFilter.load(JSON.stringify(params), load, renewal);
  }

  /** What has come already: who draws it follows each reload. */
  knownStudentsFilter(classId: string, isApprovalFeed: boolean): StudentsFilter | null {
    return this.#studentsFilter.peek(JSON.stringify({ class_id: classId, is_approval_feed: isApprovalFeed }));
  }

  async getStudentFilter(classId: string, filterId: string) {
    const { students } = await this.getStudentsFilterInfo(classId);
    return students.objects.find(({ id }) => id === filterId);
  }

  async getStudentGroups(classId?: string | null, renewal?: Renewal): Promise<StudentGroup[]> {
    if (!classId) return [];
    const load = async () => {
      const params = { class_id: classId };
      const reply = await get<{ groups: RecordList<StudentGroup> }>("/api/class/student_groups", params);
      return reply.groups.objects;
    };
    return this.#studentGroups.load(classId, load, renewal);
  }

  noteGroupsChange(): void {
    this.#studentGroups.clear();
    this.versions.groups++;
    this.noteStudentsChange();
  }

  getFolder(classId: string, tagId: string): ClassFolder | null {
    const folders = this.get(classId).class_tag_list?.objects;
    return folders?.find(({ tag_id }) => tag_id === tagId) ?? null;
  }

  removeFolder(classId: string, tagId: string): void {
    this.#change(classId, ({ class_tag_list: folders }) => {
      if (folders) folders.objects = folders.objects.filter(({ tag_id }) => tag_id !== tagId);
    });
  }

  async createFolder(classId: string, input: FolderInput): Promise<ClassFolder> {
    const params = { class_id: classId, ...input, tag_name: input.tag_name.trim() };
    const { tag, folder_selection_mode } = await post<NewFolder>("/api/class/tags/add", params);
    const folder = { ...tag, count: tag.count ?? 0 };
    this.#change(classId, (info) => {
      if (folder_selection_mode) info.folder_selection_mode = folder_selection_mode;
      info.class_tag_list ??= { objects: [] };
      // The newest stands first.
      info.class_tag_list.objects.unshift(folder);
    });
    return folder;
  }

  #change(classId: string, change: (info: Partial<CachedClass>) => void): void {
    const info = this.#classes.peek(classId);
    if (info) runInAction(() => change(info));
  }
}

interface NewFolder extends Partial<Pick<ClassInfo, "folder_selection_mode">> {
  /** A class that gets its first folder may begin to ask for folders. */
  tag: ClassFolder;
}

export const classQuestion = (class_id = "") => ["/api/class/info_v2", { class_id }] as const;

function loadClass(classId: string, options?: RequestOptions): Promise<ClassInfo> {
  return get(...classQuestion(classId), options);
}

/** Of a class's device the service must know whose own posts count. */
function loadStudentsFilter(params: object): Promise<StudentsFilter> {
  const user_id = accountStore.authUser?.person_id;
  return get("/api/class/feed/students_filter", { ...params, user_id });
}

function findPerson<Person extends { person_id: string }>(
  people: RecordList<Person> | "" | null | undefined,
  personId?: string | null,
): Person | null {
  return (people && people.objects.find(({ person_id }) => person_id === personId)) || null;
}

function removePerson(people: RecordList<{ person_id: string }> | undefined, personId: string): void {
  const index = people?.objects.findIndex(({ person_id }) => person_id === personId) ?? -1;
  if (index >= 0) people!.objects.splice(index, 1);
}

export const classDataManager = new ClassDataManager();
