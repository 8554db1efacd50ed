export interface FeedQuestion {
  states: readonly string[];
  /** Of the student who asks: what they have to do, begun or done. */
  filter?: Partial<Record<"filter_to_needs_response" | "filter_to_has_response" | "filter_to_drafts", true>>;
}

const PUBLISHED = { states: ["published"] };

/** What the address's filter asks for; one that it doesn't know shows what the role begins with. */
const QUESTIONS: Record<"instructor" | "student", Partial<Record<string, FeedQuestion>>> = {
  instructor: {
    scheduled: { states: ["draft", "scheduled"] },
    archived: { states: ["archived"] },
  },
  student: {
    pending: { ...PUBLISHED, filter: { filter_to_needs_response: true } },
    completed: { states: ["published", "archived"], filter: { filter_to_has_response: true } },
    in_progress: { ...PUBLISHED, filter: { filter_to_drafts: true } },
  },
};

export function getFeedQuestion(viewer: "instructor" | "student" | "other", filter = ""): FeedQuestion {
  if (viewer === "other") return { states: [] };
  return QUESTIONS[viewer][filter] ?? PUBLISHED;
}
