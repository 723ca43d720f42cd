import { LASTING_CHROMIUM } from './harness/journey';
import { testOutlasting } from './harness/outlasting';

testOutlasting(LASTING_CHROMIUM);
