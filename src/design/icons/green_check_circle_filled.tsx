import { createIcon, type IconProps } from "./create_icon";

const Drawing = createIcon(
  <>
    <circle cx={100} cy={100} r={83.3333} fill="var(--success)" stroke="none" />
    <path d="M63 104l25 25 50-55" stroke="#fff" strokeWidth={13} />
  </>,
);

/** Keeps its colours and its frame wherever it stands. */
export function GreenCheckCircleFilled(props: IconProps) {
  return <Drawing {...props} viewBox="0 0 200 200" />;
}
