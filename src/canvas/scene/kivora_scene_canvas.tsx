/*
 * Ties a `SceneCanvas` to React: the component creates it, mounts it into an empty `div` and hands
 * it to the parent through the ref. The overlays get the same scene and inputs as the canvas.
 */
import { observer } from "mobx-react-lite";
import { useImperativeHandle, useLayoutEffect, useRef, useState, type CSSProperties, type Ref } from "react";
import { joinClasses } from "../../design/core/join_classes";
import { ObjectOverlays } from "../object_menu/object_overlays";
import styles from "./kivora_scene_canvas.module.css";
import { SceneCanvas } from "./scene_canvas";
import type { SceneInputs } from "./scene_inputs";
import { SceneOverlays } from "./scene_overlays";

interface Props extends SceneInputs {
  style?: CSSProperties;
  ref?: Ref<SceneCanvas>;
}

/** The page being edited. What it can do is offered by its ref. */
export const KivoraSceneCanvas = observer(function KivoraSceneCanvas({ ref, style, ...inputs }: Props) {
  // The initializer runs for the first render's inputs only; later ones arrive through `update`.
  const [scene] = useState(() => new SceneCanvas(inputs));
  const parent = useRef<HTMLDivElement>(null);

  useImperativeHandle(ref, () => scene, [scene]);
  useLayoutEffect(() => {
    void scene.mount(parent.current!);
    return () => scene.unmount();
  }, [scene]);
  // Has no dependency list, so it runs after every render. Standing below the mounting effect, it
  // first runs once `mount` has been called, though not awaited.
  useLayoutEffect(() => scene.update(inputs));

  return (
    <section
      aria-label="Creative Canvas"
      className={joinClasses(styles.scene, inputs.isCanvasDisabled && styles.resting)}
      style={style}
    >
      <div ref={parent} className={styles.canvas} />
      <SceneOverlays scene={scene} inputs={inputs} />
      <ObjectOverlays scene={scene} inputs={inputs} />
    </section>
  );
});
