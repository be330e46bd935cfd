export const DESIGN_MODE = '.vyx:SwitchControlDesignMode';

/** Of documents with forms: controls are objects to edit, and the first one takes the keyboard. */
export const formSwitches: readonly (readonly [command: string, isOn: boolean])[] = [
	[DESIGN_MODE, false],
	['.vyx:AutoControlFocus', true],
];
