/** CSS pixels: the room that comments need beside a page, for all who share out the window. */
export const COMMENTS_WIDTH = 300;
