import { MemberScreens } from './MemberScreens';

/** What a member sees; nothing until a browser has fetched it. */
export const useMemberScreens = (): typeof MemberScreens | undefined => MemberScreens;
