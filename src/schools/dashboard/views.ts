/** The tabs of a school, in the order in which they stand. */
export const VIEWS = {
  overview: { title: "Overview", event: "clicked_overview_tab" },
  classList: { title: "Classes", event: "clicked_classes_tab" },
  teachers: { title: "Teachers", event: "clicked_teachers_tab" },
  studentList: { title: "Students", event: "clicked_students_tab" },
  families: { title: "Families", event: "clicked_families_tab" },
  skills: { title: "Skills", event: "clicked_skills_tab" },
  analytics: { title: "Analytics", event: "clicked_analytics_tab" },
} as const;

export type View = keyof typeof VIEWS;
export type TableView = Exclude<View, "overview" | "analytics">;
