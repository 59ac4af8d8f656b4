/*
 * Mounts the battle screen in the page's "app" element, with the launch read from the address's
 * query string, after setting the document language.
 */
import { createRoot } from 'react-dom/client';
import { BattleScreen } from '#app/battle/battle-screen.tsx';
import { launchFromAddress } from '#app/battle/launch-from-address';
import { say } from '#app/plain-hud/texts';

const container = document.getElementById('app');
if (!container) throw new Error('The page has no element "app".');
document.documentElement.lang = say('zh-CN', 'en');
createRoot(container).render(<BattleScreen launch={launchFromAddress(window.location.search)} />);
