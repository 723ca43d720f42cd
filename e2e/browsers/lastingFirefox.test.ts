import { LASTING_FIREFOX } from './harness/journey';
import { testOutlasting } from './harness/outlasting';

testOutlasting(LASTING_FIREFOX);
