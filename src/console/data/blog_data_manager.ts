import { get } from "../../core/api/request";
import type { RecordList } from "../../core/records/account";
import { tellError } from "../alerts/or_tell";
import { RecordCache } from "./record_cache";

/** What a blog's posts can be narrowed to. */
interface BlogFilterEntry {
  id: string;
  name?: string;
  /** Of folders. */
  color?: string;
}

type BlogStudents = Record<"students", RecordList<BlogFilterEntry>> & { item_count?: number };
type BlogFolders = Record<"tags", RecordList<BlogFilterEntry>>;

interface BlogFilter {
  studentId?: string;
  folderId?: string;
}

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
  readonly #students = new RecordCache<Partial<BlogStudents>>({
    onFailure: (error) => void tellError(error),
  });
  readonly #folders = new RecordCache<Partial<BlogFolders>>({ onFailure: (error) => void tellError(error) });
  readonly #dashboards = new RecordCache<BlogDashboard>();

  /** For the names of those to whom the address has narrowed a blog. */
  bringNames(class_id: string, blog_id: string, { studentId, folderId }: BlogFilter): void {
    const path = "/api/class/blog/public/tags_filter";
    if (studentId) this.#students.bring(blog_id, () => loadStudents(class_id, blog_id));
    if (folderId) this.#folders.bring(blog_id, () => get(path, { class_id, blog_id }));
  }

  findStudent(blogId = "", studentId?: string): BlogFilterEntry | undefined {
    return this.#students.peek(blogId)?.students?.objects.find(({ id }) => id === studentId);
  }

  findFolder(blogId = "", folderId?: string): BlogFilterEntry | undefined {
    return this.#folders.peek(blogId)?.tags?.objects.find(({ id }) => id === folderId);
  }

  /** As they are now. Rejects with an `ApiError`. */
  getStudentsFilterInfo(classId: string, blogId: string): Promise<BlogStudents> {
    const load = () => loadStudents(classId, blogId);
    return this.#students.load(blogId, load, { fresh: true }) as Promise<BlogStudents>;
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
