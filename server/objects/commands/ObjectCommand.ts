import type { ObjectPage } from '../ObjectPage';
import type { ObjectsView } from '../ObjectsView';
import type { PageObject } from '../PageObject';

/** What a command for objects goes to. */
export interface Selected {
	view: ObjectsView;
	page: ObjectPage;
	objects: readonly PageObject[];
}

/** Each change of the page that it makes is one edit. */
export interface ObjectCommand {
	run(selected: Selected, args?: unknown): unknown;
	/** How many objects must be selected; one, where nothing is said. */
	least?: number;
	/** What clients are told as long as it can be used; "enabled" for most. */
	state?(selected: Selected): string;
}

export type ObjectCommands = Readonly<Record<string, ObjectCommand>>;
