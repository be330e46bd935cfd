import { HTMLObjectSection } from '../../canvas/sections/HTMLObjectSection';
import { app } from '../../core/app';
import type { Range2D } from '../../geometry/Range2D';
import { SimplePoint } from '../../geometry/SimplePoint';

/** Page elements that belong to a selected object: they keep their place at its box through every zoom. */
export abstract class ElementOnObject extends HTMLObjectSection {
	/** `box` is in twips of the page. */
	constructor(
		name: string,
		protected box: Range2D,
		extraClass: string,
	) {
		super(name, null, null, new SimplePoint(box.minX, box.minY), extraClass);
	}

	override onInitialize(): void {
		super.onInitialize();
		this.placeAt(this.box);
		app.map.on('zoomend', () => this.placeAt(this.box), this.signal);
	}

	placeAt(box: Range2D): void {
		this.box = box;
		this.setPositionAndSizeFromTwipRectangles([[box.minX, box.minY, box.width, box.height]]);
		this.adjustHTMLObjectPosition();
	}
}
