/*
 * Connects the React component to a three.js scene that is loaded on demand. Both share one
 * instance: the component writes the current props into it, and its state store drives what is
 * rendered and reported to the parent. Effects tell the scene which props have changed, and the
 * handle lets the parent and the HUD control it. The card stays visible until the state says that
 * the model is shown, and the stage is removed if 3D fails.
 */
import {
  type CSSProperties,
  type Ref,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { useStore } from 'zustand';
import { ShowcaseHud } from '#app/collection/showcase/showcase-hud.tsx';
import type { HeroShowcaseScene } from '#app/collection/showcase/showcase-scene';
import {
  accentOf,
  createShowcaseInstance,
  type HeroShowcaseHandle,
  type HeroShowcaseProps,
  type ShowcaseInstance,
  withDefaults,
} from '#app/collection/showcase/showcase-state';
import { useViewport } from '#app/shell/viewport-model';
import { heroCardImageUrl } from '#catalog/heroes/hero-art';
import { getUiHero } from '#catalog/heroes/hero-catalog';
import { useI18n } from '#ui/language/use-i18n';
import { Picture } from '#ui/pictures/picture.tsx';
import { classNames } from '#ui/theme/class-names';
import styles from './hero-showcase.module.css';

/** Shows a hero in 3D. Shows the hero's card until the model has been loaded, and on devices without 3D. */
export function HeroShowcase3D({ ref, ...given }: HeroShowcaseProps & { ref?: Ref<HeroShowcaseHandle> }) {
  const props = withDefaults(given);
  const { heroId, variant, onStateChange } = props;
  // Created on the first render only. The effect that builds the scene depends on this object, so
  // a new one would dispose of the scene and build another.
  const [instance] = useState(() => createShowcaseInstance(given));
  // Runs after every render and before the ordinary effects, so the scene already finds the new
  // props in the instance when the effects below call it.
  useLayoutEffect(() => {
    instance.props = props;
  });
  const { stage, scene } = useShowcaseScene(instance, props);
  // The handle is replaced once the scene exists. Until then its methods still change the state,
  // but the calls to the scene do nothing.
  const handle = useMemo(() => createHandle(instance, scene), [instance, scene]);
  useImperativeHandle(ref, () => handle, [handle]);
  const state = useStore(instance.state);
  // Also runs when the callback itself changes, so a parent that stores the reported state should
  // pass a stable function. Otherwise each report would cause another render and another report.
  useEffect(() => {
    const { modelShown: _, ...reported } = state;
    onStateChange?.(reported);
  }, [state, onStateChange]);
  const isDesktop = useViewport((viewport) => viewport.controlMode === 'pc');

  const { say } = useI18n();
  const { nameZh, nameEn } = getUiHero(heroId);
  const isFramed = variant !== 'pedestal' && variant !== 'draft';
  return (
    <div
      className={classNames(styles.showcase, isFramed && styles.framed, props.className)}
      style={{ '--accent': isDesktop ? 'var(--jade)' : accentOf(props) } as CSSProperties}
      data-variant={variant}
      data-hero-stage-id={heroId}
      data-hero-loaded={!state.loading}
      data-hero-clip={state.activeClip}
    >
      {!state.modelShown && (
        <div className={styles.card}>
          <Picture src={heroCardImageUrl(heroId)} alt={say(nameZh, nameEn)} />
        </div>
      )}
      {!state.webglFailed && <div ref={stage} className={styles.stage} data-shown={state.modelShown} />}
      {!state.webglFailed && !props.hideBuiltInHud && (
        <ShowcaseHud
          {...props}
          state={state}
          handle={handle}
          onTurntable={() => instance.state.setState({ turntable: !state.turntable })}
        />
      )}
    </div>
  );
}

/** Creates the scene when the 3D library has been loaded, and passes changes of the props to it. */
function useShowcaseScene(instance: ShowcaseInstance, props: ShowcaseInstance['props']) {
  const { heroId, skinId, variant, paused, pedestalFootYRatio, pedestalHeroFrac } = props;
  const stage = useRef<HTMLDivElement>(null);
  const [scene, setScene] = useState<HeroShowcaseScene>();
  useEffect(() => {
    let isMounted = true;
    let built: HeroShowcaseScene | undefined;
    // A failed import and an error thrown while the scene is being built both end in the catch,
    // which ends the loading state and leaves the card in place.
    import('#app/collection/showcase/showcase-scene')
      .then(({ HeroShowcaseScene }) => {
        // The component may be gone before the import finishes. A scene built then would never be
        // disposed of, because the cleanup has already run.
        if (!isMounted) return;
        built = new HeroShowcaseScene(stage.current!, instance);
        setScene(built);
      })
      .catch(() => instance.state.setState({ webglFailed: true, loading: false }));
    return () => {
      isMounted = false;
      built?.dispose();
    };
  }, [instance]);
  // biome-ignore-start lint/correctness/useExhaustiveDependencies: the scene reads these props from the instance
  useEffect(() => void scene?.loadHeroShowcaseModel(), [scene, heroId, skinId, variant]);
  useEffect(() => scene?.syncLoop(), [scene, paused]);
  // A new pedestal layout changes the framing itself, so the view is set at once instead of
  // gliding there.
  useEffect(() => scene?.frameHero(true), [scene, pedestalFootYRatio, pedestalHeroFrac]);
  // biome-ignore-end lint/correctness/useExhaustiveDependencies: see above
  return { stage, scene };
}

function createHandle(instance: ShowcaseInstance, scene?: HeroShowcaseScene): HeroShowcaseHandle {
  const { getState, setState } = instance.state;
  const setTurntable = (turntable: boolean) => {
    setState({ turntable });
    // The props are read from the instance at the time of the call, so the latest callback is used
    // without creating a new handle.
    instance.props.onUserAction?.();
  };
  return {
    playClip: (name, fadeSec) => scene?.playClip(name, fadeSec),
    applyCameraPreset(camPreset, immediate = false) {
      setState({ camPreset });
      // The preset is stored first because frameHero is told only whether to jump, not which view
      // to take.
      scene?.frameHero(immediate);
      if (!immediate) instance.props.onUserAction?.();
    },
    setTurntable,
    toggleTurntable: () => setTurntable(!getState().turntable),
  };
}
