import type { ModeClass } from './ClassicCreateContext';

/** What can be made on a page that is drawn from its objects. No command is made by two of them. */
export const creationModes: readonly ModeClass[] = [];
