import { closePanel, showScreen } from '#app/shell/shell-model';
import { Button } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Empty } from '#ui/surfaces/list.tsx';

/** Shown instead of features that need an account. */
export function SignedOut({ title }: { title: string }) {
  return (
    <Empty glyph="key" title={title}>
      <SignInButton />
    </Empty>
  );
}

/** Leads to the start screen. */
export function SignInButton() {
  const { say } = useI18n();
  const toGate = () => {
    closePanel();
    showScreen('gate');
  };
  return (
    <Button size="small" onClick={toGate}>
      {say('前往登录', 'Sign in')}
    </Button>
  );
}
