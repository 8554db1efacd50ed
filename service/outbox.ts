export interface Mail {
  to: string;
  subject: string;
  text: string;
  /** Where the mail's button leads. */
  link?: string;
  /** What may be done besides. It stands below the button, so that nobody presses it for that. */
  below?: string;
  date: Date;
}

const MOST_MAILS = 500;
/** Of the same kind, to one address. */
export const MOST_MAILS_PER_HOUR = 3;
const HOUR = 3_600_000;

/**
 * Kivora on one's own machine sends no mail: it is shown at /outbox. Mails hold codes and links that let people in,
 * so they are kept in memory only.
 */
export class Outbox {
  /** Newest first. */
  readonly mails: Mail[] = [];

  send(mail: Omit<Mail, "date">): void {
    this.mails.unshift({ ...mail, date: new Date() });
    this.mails.length = Math.min(this.mails.length, MOST_MAILS);
  }

  /**
   * For notices and invitations, which somebody may send again and again: an address gets no more of the same than it could
   * need. Those that have come still hold.
   */
  sendSparingly(mail: Omit<Mail, "date">): void {
    const alike = this.mails.filter(
      ({ to, subject, text, date }) =>
        to === mail.to &&
        subject === mail.subject &&
        text === mail.text &&
        date.getTime() > Date.now() - HOUR,
    );
    if (alike.length < MOST_MAILS_PER_HOUR) this.send(mail);
  }

  /** The newest mail to an address, for tests: `service.outbox.to("teacher@kivora.test")`. */
  to(address: string): Mail | undefined {
    return this.mails.find((mail) => mail.to.toLowerCase() === address.toLowerCase());
  }
}
