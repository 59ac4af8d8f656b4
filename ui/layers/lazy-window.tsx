import { Component, type ComponentType, lazy, type ReactNode, Suspense, useState } from 'react';
import { Button } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Modal, Window } from '#ui/layers/window.tsx';
import { Failed, Loading } from '#ui/surfaces/list.tsx';

/** React keeps the failure of a `lazy` component forever, so whoever catches this error replaces it. */
class NotLoaded extends Error {
  readonly replacePart: () => void;

  constructor(cause: unknown, replacePart: () => void) {
    super('A part of the game could not be loaded.', { cause });
    this.replacePart = replacePart;
  }
}

/**
 * A part of the game whose code is loaded when it is first shown. If that fails, it is loaded again when it
 * is next shown.
 */
export function lazyPart<Props extends object>(load: () => Promise<ComponentType<Props>>) {
  const fetchAnew = () =>
    lazy(async () => {
      try {
        return { default: await load() };
      } catch (error) {
        throw new NotLoaded(error, () => {
          latest = fetchAnew();
        });
      }
    });
  let latest = fetchAnew();
  // biome-ignore lint/correctness/noComponentHookFactories: called once for each part, at the top of a module.
  return function LazyPart(props: Props) {
    const [Loaded] = useState(() => latest as ComponentType<Props>);
    return <Loaded {...props} />;
  };
}

/**
 * A window whose code is loaded when it is first opened. If loading or rendering fails, it shows a message
 * and closes; the game goes on, and opening it again tries once more.
 */
export function lazyWindow<Props extends { onClose: () => void }>(load: () => Promise<ComponentType<Props>>) {
  const Content = lazyPart(load);
  // biome-ignore lint/correctness/noComponentHookFactories: as above.
  return function LazyWindow(props: Props) {
    return (
      <ErrorBoundary fallback={<BrokenWindow onClose={props.onClose} />}>
        <Suspense fallback={<ArrivingWindow onClose={props.onClose} />}>
          <Content {...props} />
        </Suspense>
      </ErrorBoundary>
    );
  };
}

interface ErrorBoundaryProps {
  fallback: ReactNode;
  children: ReactNode;
}

export class ErrorBoundary extends Component<ErrorBoundaryProps, { broken: boolean }> {
  override state = { broken: false };

  static getDerivedStateFromError() {
    return { broken: true };
  }

  override componentDidCatch(error: unknown) {
    if (error instanceof NotLoaded) error.replacePart();
  }

  override render() {
    return this.state.broken ? this.props.fallback : this.props.children;
  }
}

function ArrivingWindow({ onClose }: { onClose: () => void }) {
  const { say } = useI18n();
  return (
    <Modal onClose={onClose} aria-label={say('加载中', 'Loading')}>
      <Loading />
    </Modal>
  );
}

function BrokenWindow({ onClose }: { onClose: () => void }) {
  const { say } = useI18n();
  const back = <Button onClick={onClose}>{say('返回', 'Back')}</Button>;
  return (
    <Window title={say('未能打开', "Couldn't open")} size="small" onClose={onClose} footer={back}>
      <Failed
        message={say(
          '此界面出了差错。请检查网络后重试，或重新载入游戏。',
          'Something went wrong here. Check your connection and try again, or reload the game.',
        )}
      />
    </Window>
  );
}
