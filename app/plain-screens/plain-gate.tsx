/*
 * Shows the title screen, with one button to enter offline and one to change the language.
 */
import { enterOffline } from '#app/account/entry';
import { Button } from '#ui/controls/button.tsx';
import { setLocale } from '#ui/language/i18n';
import { useI18n } from '#ui/language/use-i18n';
import { Backdrop } from '#ui/surfaces/backdrop.tsx';
import { Screen } from '#ui/surfaces/screen.tsx';
import text from '#ui/theme/text.module.css';
import styles from './plain-screens.module.css';

export function PlainGate() {
  const { say } = useI18n();
  // say returns its first word in Chinese and its second in English, so the language button names
  // and sets the other language: in Chinese it reads English and sets en-US.
  return (
    <Screen backdrop={<Backdrop />} className={styles.centred}>
      <h1 className={text.lettering}>{say('穹沙冲突', 'Vantor Rift')}</h1>
      <Button variant="gold" size="large" onClick={enterOffline}>
        {say('离线进入', 'Play offline')}
      </Button>
      <Button variant="quiet" glyph="globe" onClick={() => setLocale(say('en-US', 'zh-CN'))}>
        {say('English', '中文')}
      </Button>
    </Screen>
  );
}
