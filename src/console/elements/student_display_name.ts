/** The whole name of a student, for lists that only adults see. */
export function studentDisplayName(student: { first_name: string; last_name?: string | null }): string {
  return student.last_name ? `${student.first_name} ${student.last_name}` : student.first_name;
}
