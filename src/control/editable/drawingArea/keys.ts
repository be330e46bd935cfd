/** What the engine is told of the keys that are pressed on something it has painted. */

import { isComposing, toVYXKeyCode } from '../../../map/handler/keyTables';
import { makesText } from '../../../map/handler/windowKeys';
import { VYXKey } from '../../../protocol/keys';
import { VYXModifier } from '../../../protocol/modifiers';

const keys = new Map<string, number>([
	['Enter', VYXKey.RETURN],
	['Escape', VYXKey.ESCAPE],
	['ArrowLeft', VYXKey.LEFT],
	['ArrowRight', VYXKey.RIGHT],
	['ArrowUp', VYXKey.UP],
	['ArrowDown', VYXKey.DOWN],
	['Home', VYXKey.HOME],
	['End', VYXKey.END],
	['Backspace', VYXKey.BACKSPACE],
	['Delete', VYXKey.DELETE],
	[' ', VYXKey.SPACE],
	['Tab', VYXKey.TAB],
]);

/** A key with its modifiers, or the character that is typed. Nothing for what belongs to the page. */
export function drawnKeyOf(event: KeyboardEvent): number | undefined {
	const { key, shiftKey } = event;
	if (isComposing(event)) return undefined;
	const isCommand = (event.ctrlKey || event.metaKey) && !event.getModifierState('AltGraph');
	const modifiers = isCommand ? VYXModifier.CTRL : 0;
	const known = keys.get(key);
	if (known) return known | modifiers | (shiftKey ? VYXModifier.SHIFT : 0);
	if (key.length > 1) return undefined;
	if (isCommand) return toVYXKeyCode(key.toUpperCase().charCodeAt(0)) | modifiers;
	return makesText(event) ? key.charCodeAt(0) : undefined;
}
