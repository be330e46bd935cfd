/** A row of the catalogue. */
export interface DebugTool {
	/** Beside its checkbox, and what others know it by. */
	name: string;
	/** It is switched on as the panel opens. */
	startsOn?: boolean;
	/** A tool above it, without which nobody can switch this one on. */
	dependsOn?: string;
	/** It stays on when the panel closes. */
	keepOnClose?: boolean;
	/** Also called when it is on already, and the panel opens again. */
	onAdd(): void;
	onRemove?(): void;
	/** A number that goes with it. */
	input?: { value: number; min: number; unit: string; onChange(value: number): void };
}

/** A button for what is done once. */
export interface DebugAction {
	name: string;
	onClick(): void;
}

export type Catalogue = [category: string, entries: (DebugTool | DebugAction)[]][];
