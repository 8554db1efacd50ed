/** Threads have the time zone of the process that starts them. */
export default function setup(): void {
  process.env.TZ = "America/New_York";
}
