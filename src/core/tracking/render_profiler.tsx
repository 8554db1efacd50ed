import {
  Component,
  useEffect,
  useState,
  type ComponentType,
  type FunctionComponent,
  type ReactNode,
} from "react";
import { flagStore } from "../flags/flag_store";
import { Trace } from "./performance_traces";

let active: Trace | undefined;

/** What profiled components take to be drawn joins this trace, until it ends or another takes its place. */
export function startProfiler(name: string): void {
  stopProfiler();
  if (flagStore.isOn("messaging-gc-enable-profiler")) active = new Trace("profile", name);
}

export function stopProfiler(): void {
  active?.finish();
  active = undefined;
}

/** Notes how long the component took to appear, and how long it stayed. */
export function useProfiler(component: string): void {
  const [mount] = useState(() => active?.startChild("ui.react.mount", `<${component}>`));
  useEffect(() => {
    if (!mount) return undefined;
    mount.finish();
    const shown = mount.startChild("ui.react.render", `<${component}>`);
    return () => shown.finish();
  }, [mount, component]);
}

interface ProfilerProps {
  name: string;
  /** It costs a little for each drawing: only who looks for something slow switches it on. */
  disabled?: boolean;
  /** How long it stayed. */
  includeRender?: boolean;
  /** How long each change took, and which of the `updateProps` had changed. */
  includeUpdates?: boolean;
  updateProps?: object;
  children?: ReactNode;
}

/** A class, as only that hears before it is drawn anew and after. */
export class Profiler extends Component<ProfilerProps> {
  readonly #mount =
    this.props.disabled === false ? active?.startChild("ui.react.mount", `<${this.props.name}>`) : undefined;
  #shown?: Trace;
  #update?: Trace;

  override componentDidMount(): void {
    this.#mount?.finish();
    if (this.props.includeRender ?? true)
      this.#shown = this.#mount?.startChild("ui.react.render", `<${this.props.name}>`);
  }

  override shouldComponentUpdate({ updateProps, includeUpdates = true }: ProfilerProps): boolean {
    const changedProps = includeUpdates ? changesBetween(this.props.updateProps, updateProps) : [];
    if (changedProps.length)
      this.#update = this.#mount?.startChild("ui.react.update", `<${this.props.name}>`, { changedProps });
    return true;
  }

  override componentDidUpdate(): void {
    this.#update?.finish();
    this.#update = undefined;
  }

  override componentWillUnmount(): void {
    this.#shown?.finish();
  }

  override render(): ReactNode {
    return this.props.children;
  }
}

function changesBetween(before: object = {}, after: object = {}): string[] {
  const old = new Map(Object.entries(before));
  return Object.entries(after).flatMap(([name, value]) => (Object.is(old.get(name), value) ? [] : name));
}

/** The component within a `Profiler` that follows all its props. */
export function withProfiler<Props extends object>(
  Profiled: ComponentType<Props>,
  { name = Profiled.displayName || Profiled.name || "unknown", ...options }: Partial<ProfilerProps> = {},
): FunctionComponent<Props> {
  const WithProfiler = (props: Props) => (
    <Profiler {...options} name={name} updateProps={props}>
      <Profiled {...props} />
    </Profiler>
  );
  return Object.assign(WithProfiler, { displayName: `profiler(${name})` });
}
