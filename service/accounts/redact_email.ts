/** "pr…@kivora.test": enough for whoever knows the address. */
export function redactEmail(email: string): string {
  const [name = "", domain = ""] = email.split("@");
  return `${name.slice(0, 2)}…@${domain}`;
}
