/*
 * Renders the game's title into the page's "app" element, and throws without one.
 */
import { createRoot } from 'react-dom/client';

const container = document.getElementById('app');
if (!container) throw new Error('The page has no element "app".');
createRoot(container).render(<h1>穹沙冲突 · Vantor Rift</h1>);
