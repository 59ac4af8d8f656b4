/** Reports when the network or page becomes active again, so that a reconnect is tried immediately. */
export interface WakeSource {
  /** Returns a function that removes both listeners. */
  subscribe(onNetworkBack: () => void, onPageVisible: () => void): () => void;
}

interface EventScope {
  addEventListener?(type: string, listener: () => void): void;
  removeEventListener?(type: string, listener: () => void): void;
}

/**
 * The page's own events; does nothing where there are none, for example in the native apps' script engine.
 */
export const pageWakeSource = {
  subscribe(onNetworkBack: () => void, onPageVisible = () => {}) {
    const scope = globalThis as EventScope & { document?: EventScope & { visibilityState?: string } };
    const { document } = scope;
    const onVisibility = () => {
      if (document?.visibilityState === 'visible') onPageVisible();
    };
    scope.addEventListener?.('online', onNetworkBack);
    document?.addEventListener?.('visibilitychange', onVisibility);
    return () => {
      scope.removeEventListener?.('online', onNetworkBack);
      document?.removeEventListener?.('visibilitychange', onVisibility);
    };
  },
};
