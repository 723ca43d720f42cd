import '../testing/browserGlobals';
import { createRoot } from 'react-dom/client';
import { loadPage } from './pageFiles';
import { readSettings } from './settings';
import { pretendSystem } from './system';
import { Workbench } from './Workbench';

const settings = readSettings(location.search);
pretendSystem(settings);
const Page = await loadPage(settings.page);
createRoot(document.getElementById('root') as HTMLElement).render(
  <Workbench Page={Page} settings={settings} />,
);
