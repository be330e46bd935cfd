/** What decides which tools are of use. */
export interface Situation {
	isText: boolean;
	isSheet: boolean;
	/** Slides and drawings. */
	hasObjects: boolean;
	isFromTiles: boolean;
}

export const when = <Entry>(condition: unknown, ...entries: Entry[]): Entry[] => (condition ? entries : []);
