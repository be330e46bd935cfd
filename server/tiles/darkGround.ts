/** Of paper, for people who see the document light on dark. */
export const DARK_GROUND = '#1e1e1e';
