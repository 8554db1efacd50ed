import { get } from "../../core/api/request";
import type { RecordList } from "../../core/records/account";
import { tellError } from "../alerts/or_tell";
import { LastReply } from "./last_reply";
import { RecordCache, type Renewal } from "./record_cache";

/** What a blog's posts can be narrowed to. */
interface BlogFilterEntry {
  id: string;
  name?: string;
  /** Of folders. */
  color?: string;
}

/** `objects` is null until the reply comes. */
type Filled<Name extends string> = Record<Name, { objects: BlogFilterEntry[] | null }>;

type BlogStudents = Record<"students", RecordList<BlogFilterEntry>> & { item_count?: number };

/** What the feed of a blog tells about the blog itself. */
export interface BlogDashboard {
  blog?: {
    id?: string;
    name?: string;
    url?: string;
    description?: string;
    header_image_url?: string;
    num_visits?: number;
    show_folders?: boolean;
  };
  item_count?: number;
}

/** The class blogs that screens have asked for, by the blog's id. */
class BlogDataManager {
  readonly #students = new RecordCache<Filled<"students">>({
    makeEmpty: () => ({ students: { objects: null } }),
    onFailure: (error) => void tellError(error),
  });
  readonly #folders = new RecordCache<Filled<"tags">>({
    makeEmpty: () => ({ tags: { objects: null } }),
    onFailure: (error) => void tellError(error),
  });
  readonly #dashboards = new RecordCache<BlogDashboard>();
  readonly #studentsFilter = new LastReply<BlogStudents>();

  studentList(classId: string, blogId: string): Filled<"students"> {
    return this.#students.get(blogId, () => loadStudents(classId, blogId));
  }

  folderList(classId: string, blogId: string): Filled<"tags"> {
    const load = () =>
      get<Filled<"tags">>("/api/class/blog/public/tags_filter", { class_id: classId, blog_id: blogId });
    return this.#folders.get(blogId, load);
  }

  /** Rejects with an `ApiError`. */
  getStudentsFilterInfo(classId: string, blogId: string, renewal?: Renewal): Promise<BlogStudents> {
    return this.#studentsFilter.load(`${classId}/${blogId}`, () => loadStudents(classId, blogId), renewal);
  }

  /** The blog's screens fill it. */
  dashboard(blogId: string): BlogDashboard {
    return this.#dashboards.ensure(blogId);
  }
}

function loadStudents(class_id: string, blog_id: string): Promise<BlogStudents> {
  return get("/api/class/blog/public/students_filter", { class_id, blog_id });
}

export const blogDataManager = new BlogDataManager();
