import type { TeacherTransfer } from "../../../core/records/support_tools";

/** Where teachers have their addresses and the school has none, each once. */
export function foreignDomains({ org, results }: TeacherTransfer): string[] {
  const domains = Object.values(results).map(({ email }) =>
    email
      .slice(email.lastIndexOf("@") + 1)
      .trim()
      .toLowerCase(),
  );
  return [...new Set(domains)].filter((domain) => !org.valid_domains.includes(domain));
}
