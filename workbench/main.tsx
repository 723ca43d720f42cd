/*
 * Starts the workbench in the browser: reads the settings from the address, applies them to the
 * pretended system, and renders once both the page and the fake chat are ready. The globals are
 * imported first because the modules after them may need them on loading.
 */
import '../testing/browserGlobals';
import { createRoot } from 'react-dom/client';
import { addWindowHost } from '../testing/windowHost';
import { connectFakeChat } from './fakeChat';
import { loadPage } from './pageFiles';
import { readSettings } from './settings';
import { pretendSystem } from './system';
import { Workbench } from './Workbench';

const settings = readSettings(location.search);
pretendSystem(settings);
const [Page, chat] = await Promise.all([loadPage(settings.page), connectFakeChat()]);
createRoot(addWindowHost()).render(<Workbench chat={chat} Page={Page} settings={settings} />);
