/** CSS pixels in the preview of a text import. The letters stand on the marks of the ruler. */

export const CHAR_WIDTH = 8;
/** The numbers of the lines, and the ruler's margin above them. */
export const HDR_WIDTH = 40;
export const RULER_HEIGHT = 24;
export const ROW_HEIGHT = 18;
