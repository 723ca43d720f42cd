/// <reference types="vite/client" />
import type { ComponentType } from 'react';

// Loaded one by one, so a page that is being worked on cannot break the others.
const files = import.meta.glob<ComponentType>(['./pages/*.tsx', '!**/*.test.tsx'], { import: 'default' });

export const pageNames = Object.keys(files).map((path) => path.slice('./pages/'.length, -'.tsx'.length));

export const loadPage = async (name: string) => files[`./pages/${name}.tsx`]?.();
