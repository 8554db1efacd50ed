import type { ReactNode } from "react";

interface FactProps {
  title: string;
  children: ReactNode;
}

/** One thing that the service has found for what was typed. */
export function Fact({ title, children }: FactProps) {
  return (
    <div>
      <dt>{title}</dt>
      <dd>{children}</dd>
    </div>
  );
}

interface NamesProps {
  of: readonly { name: string }[] | undefined;
  /** What was perhaps typed in vain. */
  kind: "skills" | "tags";
}

export function Names({ of: named, kind }: NamesProps) {
  if (!named) return `No ${kind} chosen (if unintentional, double check the ids you entered)`;
  return named.map(({ name }, place) => (
    // eslint-disable-next-line react/no-array-index-key -- two may have one name
    <span key={place} dir="auto">
      {name}
    </span>
  ));
}
