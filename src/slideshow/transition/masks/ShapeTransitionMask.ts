/** How an object comes or goes that is drawn from its lines: through a clip, or by fading. */

import type { ObjectClip } from '../../../app/vector/slides/drawStates';
import type { TransitionFilterInfo } from '../TransitionFilterInfo';
import { TransitionSubType, TransitionType } from '../types';
import { hasPieces, piecesAt } from './pieces';
import { sweepOf } from './sweep';

interface Box {
	x: number;
	y: number;
	width: number;
	height: number;
}

export class ShapeTransitionMask {
	readonly isClipping: boolean;

	constructor(private readonly info: TransitionFilterInfo) {
		this.isClipping = ShapeTransitionMask.isClippingType(info);
	}

	static isClippingType(info: TransitionFilterInfo): boolean {
		return hasPieces(info) && !isCut(info);
	}

	/** Without one it only fades. */
	hasArea(): boolean {
		return this.isClipping || isCut(this.info);
	}

	fadeAt(time: number): number {
		return this.info.isModeIn ? time : 1 - time;
	}

	clipAt(time: number, box: Box | undefined): ObjectClip | null {
		if (!this.hasArea() || !box || box.width <= 0 || box.height <= 0) return null;
		const { info } = this;
		if (!this.isClipping) {
			return { ...frameFor(box, false), pieces: [], inverted: info.isModeIn ? time >= 1 : time < 1 };
		}
		const { isForward, isInverted, isIsotropic } = sweepOf(info);
		const progress = isForward ? time : 1 - time;
		return { ...frameFor(box, isIsotropic), pieces: piecesAt(info, progress) ?? [], inverted: isInverted };
	}
}

/** The object isn't there, and then is. */
function isCut({ transitionType, transitionSubtype }: TransitionFilterInfo): boolean {
	return transitionType === TransitionType.BARWIPE && transitionSubtype === TransitionSubType.FADEOVERCOLOR;
}

/** The square lies over the box, or over its longer side. */
function frameFor(
	{ x, y, width, height }: Box,
	isIsotropic: boolean,
): Pick<ObjectClip, 'transform' | 'frame'> {
	if (!isIsotropic) return { transform: [width, 0, 0, height, x, y], frame: [0, 0, 1, 1] };
	const side = Math.max(width, height);
	const [across, down] = [width / side, height / side];
	return {
		transform: [side, 0, 0, side, x + (width - side) / 2, y + (height - side) / 2],
		frame: [(1 - across) / 2, (1 - down) / 2, across, down],
	};
}
