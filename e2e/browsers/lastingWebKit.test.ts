import { LASTING_WEBKIT } from './harness/journey';
import { testOutlasting } from './harness/outlasting';

testOutlasting(LASTING_WEBKIT);
