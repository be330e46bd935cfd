/** Which transition it is, of a slide or of an object that comes or goes. */

import type { SlideInfo } from '../../protocol/slides/show';
import {
	stringToTransitionSubTypeMap,
	stringToTransitionTypeMap,
	TransitionSubType,
	TransitionType,
} from './types';

const morphs: readonly TransitionSubType[] = [
	TransitionSubType.MORPH,
	TransitionSubType.MORPHBYWORD,
	TransitionSubType.MORPHBYCHARACTER,
];

export class TransitionFilterInfo {
	/** "#" and six hexadecimal digits, for a fade over a colour. */
	fadeColor = '';

	constructor(
		public transitionType: TransitionType,
		public transitionSubtype: TransitionSubType,
		public isDirectionForward: boolean,
		/** It brings something in, and doesn't take it out. */
		public isModeIn: boolean,
	) {}

	static fromSlideInfo(info: SlideInfo | undefined): TransitionFilterInfo {
		const { transitionType, transitionSubType, transitionDirection, transitionFadeColor } = info ?? {};
		const filter = TransitionFilterInfo.fromNames(transitionType, transitionSubType, transitionDirection);
		filter.fadeColor = transitionFadeColor ?? '';
		return filter;
	}

	/** What is missing or unknown there is no transition. */
	static fromNames(type = '', subtype = '', direction = ''): TransitionFilterInfo {
		const transitionType = own(stringToTransitionTypeMap, type);
		const transitionSubtype = own(stringToTransitionSubTypeMap, subtype);
		if (!transitionType || transitionSubtype === undefined) {
			return new TransitionFilterInfo(TransitionType.INVALID, TransitionSubType.DEFAULT, true, true);
		}
		return new TransitionFilterInfo(transitionType, transitionSubtype, direction !== 'reverse', true);
	}

	/** What two slides have in common moves to its new place. */
	isMorph(): boolean {
		return this.transitionType === TransitionType.FADE && morphs.includes(this.transitionSubtype);
	}
}

function own<Value>(table: Readonly<Record<string, Value>>, name: string): Value | undefined {
	return Object.hasOwn(table, name) ? table[name] : undefined;
}
