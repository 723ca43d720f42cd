import { useEffect, useState } from 'react';
import { latePart } from './latePart';
import type { useMemberScreens as usePhoneScreens } from './useMemberScreens';

/** While it is on its way, a member is looked up and anybody else can begin to type. */
const arrival = latePart(() => import('./MemberScreens'));

export const useMemberScreens: typeof usePhoneScreens = () => {
  const [part, setPart] = useState<Awaited<typeof arrival>>();
  useEffect(() => void arrival.then(setPart), []);
  return part?.MemberScreens;
};
