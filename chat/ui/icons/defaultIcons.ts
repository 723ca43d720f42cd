import type { ComponentType } from 'react';
import * as arrows from './arrows';
import type { IconComponent } from './IconProps';
import { Loading, type LoadingProps } from './Loading';
import * as marks from './marks';
import * as media from './media';
import * as people from './people';
import * as signs from './signs';
import * as things from './things';
import { Unknown } from './Unknown';

// No view of the kit draws `Archive`, so there is nothing to replace in the registry.
const { Archive: _, ...thingsInUse } = things;

/** The icons of the component registry. Views take them from there, so that an app can replace single ones. */
export const defaultIcons = {
  ...arrows,
  ...marks,
  ...media,
  ...people,
  ...signs,
  ...thingsInUse,
  Loading,
  Unknown,
};

export type IconName = keyof typeof defaultIcons;
export type Icons = Record<Exclude<IconName, 'Loading'>, IconComponent> & {
  Loading: ComponentType<LoadingProps>;
};
