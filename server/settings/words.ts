/** Words of a person's own, beside those of the dictionary. */

/** In lower case. */
export interface Words {
	known: ReadonlySet<string>;
	wrong: ReadonlySet<string>;
}

export const noWords: Words = { known: new Set(), wrong: new Set() };
