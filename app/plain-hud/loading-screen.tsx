/*
 * Shows the progress of loading or, once there is an error, the error and a button that reloads
 * the page.
 */
import { say } from '#app/plain-hud/texts';

interface LoadingScreenProps {
  /**
   * From 0 to 100, as it is used directly as the width of the bar.
   */
  percent: number;
  /**
   * Seen in Chinese only; the English line is made from the percentage.
   */
  message: string;
  error?: string;
}

export function LoadingScreen({ percent, message, error }: LoadingScreenProps) {
  return (
    <section className="loading" aria-live="polite">
      <h1>{say('穹沙冲突', 'Vantor Rift')}</h1>
      {error ? (
        <>
          <p className="loading-error">{error}</p>
          <button type="button" onClick={() => window.location.reload()}>
            {say('重新加载', 'Try again')}
          </button>
        </>
      ) : (
        <>
          <div className="loading-bar">
            <div style={{ width: `${percent}%` }} />
          </div>
          <p>{say(message, `Entering the rift ${percent} %`)}</p>
        </>
      )}
    </section>
  );
}
