import { Component, type ComponentType, lazy, type ReactNode, Suspense, useState } from 'react';
import { Button } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Modal, Window } from '#ui/layers/window.tsx';
import { Failed, Loading } from '#ui/surfaces/list.tsx';

/**
 * A window whose code is loaded when it is first opened. If loading or rendering fails, it shows a message
 * and closes; the game goes on, and opening it again tries once more.
 */
export function lazyWindow<Props extends { onClose: () => void }>(load: () => Promise<ComponentType<Props>>) {
  const fetchAnew = () => lazy(async () => ({ default: await load() }));
  let latest = fetchAnew();
  const forget = () => {
    latest = fetchAnew();
  };
  // biome-ignore lint/correctness/noComponentHookFactories: called once for each window, at the top of a module.
  return function LazyWindow(props: Props) {
    const [Loaded] = useState(() => latest as ComponentType<Props>);
    return (
      <ErrorBoundary fallback={<BrokenWindow onClose={props.onClose} />} onError={forget}>
        <Suspense fallback={<ArrivingWindow onClose={props.onClose} />}>
          <Loaded {...props} />
        </Suspense>
      </ErrorBoundary>
    );
  };
}

interface ErrorBoundaryProps {
  fallback: ReactNode;
  onError?: (error: unknown) => void;
  children: ReactNode;
}

export class ErrorBoundary extends Component<ErrorBoundaryProps, { broken: boolean }> {
  override state = { broken: false };

  static getDerivedStateFromError() {
    return { broken: true };
  }

  override componentDidCatch(error: unknown) {
    this.props.onError?.(error);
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
          '此界面出了差错。请重试，或重新载入游戏。',
          'Something went wrong here. Try again, or reload the game.',
        )}
      />
    </Window>
  );
}
