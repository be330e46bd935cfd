import { changeTo, graphicExtentOf, windowByMark, windowMovedBy } from '../../../geometry/handles/cropping';
import { Matrix2D } from '../../../geometry/Matrix2D';
import type { Range2D } from '../../../geometry/Range2D';
import type { XY } from '../../../geometry/XY';
import type { Held, SelectionInteraction } from '../../drags/SelectionInteraction';
import { LEAST_SIDE, ScalingInteraction } from '../../drags/scaling';
import { cropTo, pictureToCrop } from './cropTo';

/**
 * A mark takes the edges along on which it stands. With Shift a corner keeps the ratio of the sides. What will show is kept as
 * a part of the picture: others may move that meanwhile.
 */
export class CropInteraction extends ScalingInteraction {
	readonly cropsOnly = true;
	private window?: Range2D;

	/** A picture that may only be sized as a whole can still be cropped. */
	protected override keepsRatio({ shiftKey }: Held): boolean {
		return shiftKey && !this.isExact;
	}

	protected override changeBy(
		_squareAtThePress: Matrix2D,
		place: XY,
		to: XY,
		keepsRatio: boolean,
	): Matrix2D | undefined {
		const { square, extent } = pictureNow() ?? {};
		const at = square?.invert()?.apply(to.x, to.y);
		if (!square || !extent || !at) return undefined;
		const least = { x: LEAST_SIDE / square.lengthOfXAxis(), y: LEAST_SIDE / square.lengthOfYAxis() };
		this.window = windowByMark(extent, place, at, { keepsRatio, least });
		return this.transformation();
	}

	override transformation(): Matrix2D | undefined {
		return changeOfThePage(this.window);
	}

	protected override handOver(): void {
		show(this.window);
	}
}

/** The handle in the middle: the frame stays as large as it is, and shows another part of the graphic. */
export class CropPanInteraction implements SelectionInteraction {
	readonly cropsOnly = true;
	private window?: Range2D;

	constructor(private readonly at: XY) {}

	move(to: XY): void {
		const { square, extent } = pictureNow() ?? {};
		const inverse = square?.invert();
		if (!extent || !inverse) return;
		const [from, there] = [this.at, to].map(({ x, y }) => inverse.apply(x, y));
		this.window = windowMovedBy(extent, { x: there.x - from.x, y: there.y - from.y });
	}

	transformation(): Matrix2D | undefined {
		return changeOfThePage(this.window);
	}

	finish(to: XY): void {
		this.move(to);
		show(this.window);
	}
}

function pictureNow() {
	const picture = pictureToCrop();
	const square = Matrix2D.fromArray(picture?.transform);
	const extent = picture && graphicExtentOf(picture);
	return square && extent && { picture, square, extent };
}

function changeOfThePage(window: Range2D | undefined): Matrix2D | undefined {
	const now = pictureNow();
	return now && window && changeTo(now.square, window);
}

function show(window: Range2D | undefined): void {
	const now = pictureNow();
	if (now && window) cropTo(now.picture, Matrix2D.fromRange(window).then(now.square));
}
