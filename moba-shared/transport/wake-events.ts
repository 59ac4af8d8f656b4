/** Moments at which a broken connection is worth another try at once. */
export interface WakeSource {
  /** Returns a function that removes both listeners. */
  subscribe(onNetworkBack: () => void, onPageVisible: () => void): () => void;
}

interface EventScope {
  addEventListener?(type: string, listener: () => void): void;
  removeEventListener?(type: string, listener: () => void): void;
}

/** The page's own events; silent in scopes that have none, such as the native shells' script engine. */
export const pageWakeSource: WakeSource = {
  subscribe(onNetworkBack, onPageVisible) {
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
