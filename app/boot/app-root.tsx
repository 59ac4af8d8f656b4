/*
 * Puts the parts of the app on the page from shared stores: the start-up check or the current
 * screen, then the open panel, the overlays and the subtitle. Screens, panels and overlays are
 * looked up in tables, so changing a store is enough to swap what is drawn.
 */
import { Suspense } from 'react';
import { BrokenOverlay, BrokenScreen } from '#app/battle/launch/dead-ends.tsx';
import { BootUpdateScreen } from '#app/boot/boot-update-screen.tsx';
import { OVERLAYS, type Overlay, PANELS, SCREENS } from '#app/boot/screens';
import { Subtitle } from '#app/boot/subtitle.tsx';
import { finishStartUp, useStartUp } from '#app/release/start-up';
import { LoadingVeil } from '#app/shell/loading-veil.tsx';
import { closePanel, useShell } from '#app/shell/shell-model';
import { useViewport } from '#app/shell/viewport-model';
import { useI18n } from '#ui/language/use-i18n';
import { ErrorBoundary } from '#ui/layers/lazy-window.tsx';
import { UiRoot } from '#ui/layers/ui-root.tsx';

export function AppRoot() {
  // Hiding by `visibility` keeps the screen mounted with its state. Panels and overlays sit
  // outside `main` and stay visible.
  const isCovered = useViewport((viewport) => viewport.showsLandscapePrompt);
  return (
    <UiRoot turned={useViewport((viewport) => viewport.isTurned)}>
      <main style={{ visibility: isCovered ? 'hidden' : undefined }}>
        <CurrentScreen />
      </main>
      <CurrentPanel />
      {Object.entries(OVERLAYS).map(([name, overlay]) => (
        <WhileShown key={name} {...overlay} />
      ))}
      <Subtitle />
    </UiRoot>
  );
}

function CurrentScreen() {
  const { zh } = useI18n();
  const screen = useShell((shell) => shell.screen);
  // No view from `SCREENS` mounts before start-up is done, whatever `screen` already says.
  const hasStarted = useStartUp((startUp) => startUp.isDone);
  if (!hasStarted) return <BootUpdateScreen isZh={zh} onReady={finishStartUp} />;
  const View = SCREENS[screen];
  // The key gives each screen a fresh boundary, so an error in one does not stay up after moving
  // to another.
  return (
    <ErrorBoundary key={screen} fallback={<BrokenScreen />}>
      <Suspense fallback={<LoadingVeil isZh={zh} fullscreen />}>
        <View />
      </Suspense>
    </ErrorBoundary>
  );
}

function CurrentPanel() {
  const { panel, panelSubject, opening } = useShell();
  if (!panel) return null;
  const View = PANELS[panel];
  // A new `opening` remounts the panel, so its local state starts afresh even if the same panel is
  // opened again.
  return <View key={opening} subject={panelSubject} onClose={closePanel} />;
}

/**
 * One component for each overlay lets `useIsShown` be called as a hook without upsetting the hook
 * order of the others.
 */
function WhileShown({ useIsShown, View, close }: Overlay) {
  if (!useIsShown()) return null;
  return (
    <ErrorBoundary fallback={<BrokenOverlay onClose={close} />}>
      <Suspense>
        <View />
      </Suspense>
    </ErrorBoundary>
  );
}
