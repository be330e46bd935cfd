/** The boxes for the font of the letters: the engine says with its commands what they offer, and what they show. */

import type { CommandStatus } from '../../../map/handler/StateChanges';
import type { JSDialogBuilder } from '../builder/JSDialogBuilder';
import { _formatSpinFieldValue } from './numbers';

const FONTS = '.vyx:CharFontName';
const inPoints = (size: string) => _formatSpinFieldValue(size, 'pt');

const boxes = new Map([
	[
		FONTS,
		{ offers: (fonts: Record<string, string[]>) => Object.keys(fonts), shows: (state: string) => state },
	],
	[
		'.vyx:FontHeight',
		{
			offers: (fonts: Record<string, string[]>) => (Object.values(fonts)[0] ?? []).map(inPoints),
			shows: inPoints,
		},
	],
]);

interface FontBox {
	offer(entries: string[]): void;
	show(text: string): void;
}

/** False when the command isn't about fonts. */
export function followFont(command: string, box: FontBox, { map, signal }: JSDialogBuilder): boolean {
	const values = boxes.get(command);
	if (!values) return false;
	const offer = () => {
		const fonts = map._docLayer?._toolbarCommandValues.get(FONTS);
		if (fonts) box.offer(values.offers(fonts as Record<string, string[]>));
	};
	offer();
	map.on('updatetoolbarcommandvalues', ({ commandName }) => commandName === FONTS && offer(), signal);
	const show = ({ value }: CommandStatus) => {
		if (value && value !== 'disabled') box.show(values.shows(String(value)));
	};
	map.stateChangeHandler.follow(command, show, signal);
	return true;
}
