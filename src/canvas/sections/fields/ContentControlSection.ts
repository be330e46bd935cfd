/**
 * The field of a text document that the caret stands in: its outline and title, and the marker that opens its list
 * or its calendar. The engine says what the field is and takes what the user chooses.
 */

import { app } from '../../../core/app';
import { themeColor } from '../../../dom/themeColor';
import { rectanglesToPolygon } from '../../../geometry/rectanglesToPolygon';
import { SimplePoint } from '../../../geometry/SimplePoint';
import { type ContentControl, contentControlEvent } from '../../../protocol/fields';
import { type RawRectangle, readRectangles } from '../../../protocol/rectangles';
import { CanvasSectionObject } from '../../CanvasSectionObject';
import { CSections } from '../../CSections';
import { ContentControlDropdownSubSection } from './ContentControlDropdownSubSection';
import { DatePicker } from './DatePicker';

/** CSS pixels. */
const MARKER_WIDTH = 22;
const TAG_HEIGHT = 20;
const TAG_PADDING = 5;

export class ContentControlSection extends CanvasSectionObject {
	override documentObject = true;
	override interactable = false;

	declare sectionProperties: {
		json?: ContentControl;
		/** The marker opens the calendar. */
		datePicker: boolean;
		/** The field waits for a picture: the next one that the user inserts is for it. */
		picturePicker: boolean;
		polygon?: number[];
		polygonColor: string;
		dropdownSection?: ContentControlDropdownSubSection;
	};
	/**
	 * In twips, each as x, y, width and height. They outlive a single description: one that brings
	 * no rectangles leaves these in force.
	 */
	private rectangles: RawRectangle[] = [];
	private readonly calendar = new DatePicker();

	constructor() {
		super(CSections.ContentControl.name, CSections.ContentControl);
		this.sectionProperties = { datePicker: false, picturePicker: false, polygonColor: '' };
	}

	override onInitialize(): void {
		document.getElementById('document-container')?.append(this.calendar.element);
	}

	/**
	 * Hiding comes first: it hands the focus to the document only while the calendar's element
	 * still contains the focused one, which it can't after removal.
	 */
	override onRemove(): void {
		this.calendar.hide();
		this.calendar.element.remove();
	}

	override onResize(): void {
		this.placeOutline();
	}

	override onNewDocumentTopLeft(): void {
		this.placeOutline();
	}

	/**
	 * Takes in a description from the engine. A 'popup' is only an order to open the list of the
	 * marker that an earlier description made, so it returns before `json` is replaced, and does
	 * nothing when there is no marker.
	 */
	drawContentControl(json: ContentControl): void {
		const properties = this.sectionProperties;
		if (json.action === 'popup') {
			properties.dropdownSection?.openPopup();
			return;
		}
		// The engine describes the field again when its calendar has opened, which stays.
		const isSame = JSON.stringify(json) === JSON.stringify(properties.json);
		// Going on would reach `prepare`, which hides the calendar and empties it. The comparison
		// is of serialized text, so any changed value, or another order of keys, counts as a new
		// description.
		if (json.date && this.calendar.isVisible && isSame) return;

		// The old marker holds the old `json`, and `dropdownSection` is the only reference to it
		// kept here. It has to go before `addDropdown` overwrites that reference, or it would stay
		// in the container.
		this.removeDropdown();
		properties.json = json;
		properties.datePicker = Boolean(json.date);
		properties.picturePicker = false;
		// Only a date at midnight UTC is taken: "2024-02-29T00:00:00Z" gives "2024-02-29". Any
		// other form, or no date, gives undefined, and the calendar is prepared without one.
		const date = /^(\d{4}-\d\d-\d\d)T00:00:00Z$/.exec(json.currentDate ?? '')?.[1];
		this.calendar.prepare(date, (selected) =>
			app.socket.sendMessage(contentControlEvent.write({ type: 'date', selected })),
		);

		if (json.rectangles !== undefined) this.rectangles = readRectangles(json.rectangles);
		// After the reading above, so that 'hide' wins even when its message carries rectangles.
		// Without rectangles no marker is added below.
		if (json.action === 'hide') this.rectangles = [];
		if (json.action === 'change-picture') this.askForPicture();
		// Has to precede `addDropdown`, which takes the top of the marker from the section's
		// position.
		this.placeOutline();
		if (this.rectangles.length && (json.items || json.date)) this.addDropdown();
		this.containerObject?.requestReDraw();
	}

	toggleCalendar(marker: HTMLElement): void {
		if (this.calendar.isVisible) {
			this.calendar.hide();
			return;
		}
		// Opening is asynchronous and nobody waits for it, so a failure is caught here and ends in
		// the console.
		this.calendar.open(marker).catch((failure) => app.console.error('The calendar can not open:', failure));
	}

	override onDraw(): void {
		const { json, polygon } = this.sectionProperties;
		// Nothing is drawn before the first description or without an outline. `drawTitle` relies
		// on this, as it takes the last rectangle without a check.
		if (!json || !polygon?.length) return;
		// Read at each drawing, so that a change of theme shows at the next one.
		this.sectionProperties.polygonColor = themeColor('--color-field');
		this.drawPolygon();
		if (json.alias) this.drawTitle(json.alias);
	}

	private drawTitle(title: string): void {
		const { context, position } = this;
		const [x, y] = this.rectangles.at(-1)!.map((twips) => Math.round(twips * app.twipsToPixels));
		const scale = app.dpiScale;
		const style = getComputedStyle(document.body);
		const [family] = style.getPropertyValue('--vexa-font').split(',');
		const size = Number.parseFloat(style.getPropertyValue('--default-font-size')) * scale;
		context.font = `${size}px ${family.replace(/["']/g, '').trim()}`;

		const height = Math.round(TAG_HEIGHT * scale);
		const width = Math.ceil(context.measureText(title).width + 2 * TAG_PADDING * scale);
		// From pixels of the document to those of the section: at scale 1, an x of 100 and a
		// section at 80 give 100 - 80 + 5 = 25. The tag's bottom edge lies on the top edge of the
		// last rectangle.
		const left = x - position[0] + Math.round(TAG_PADDING * scale);
		const top = y - position[1] - height;
		context.fillStyle = themeColor('--color-field-tag');
		context.fillRect(left, top, width, height);
		context.strokeStyle = context.fillStyle = themeColor('--color-field-tag-text');
		context.lineWidth = scale;
		// At scale 1 the half pixel puts the middle of the line between pixel borders, so that it
		// fills one row of pixels instead of blurring over two.
		context.strokeRect(left - 0.5, top - 0.5, width, height);
		context.textAlign = 'center';
		context.textBaseline = 'middle';
		context.fillText(title, left + width / 2, top + height / 2);
	}

	/** At the zoom of the moment. */
	private placeOutline(): void {
		this.sectionProperties.polygon = rectanglesToPolygon(this.rectangles, app.twipsToPixels);
		this.setPositionAndSizeFromTwipRectangles(this.rectangles);
	}

	/**
	 * Spans the whole field, however many rectangles it has: (0, 0, 900, 300) and (0, 300, 500,
	 * 300) give a right edge of 900 and a bottom of 600. There has to be at least one rectangle,
	 * since the maximum of none is -Infinity.
	 */
	private addDropdown(): void {
		const { json, datePicker } = this.sectionProperties;
		const right = Math.max(...this.rectangles.map(([x, , width]) => x + width));
		const bottom = Math.max(...this.rectangles.map(([, y, , height]) => y + height));
		const top = this.documentPosition.y;
		const dropdown = new ContentControlDropdownSubSection(
			`dropdown${Math.random()}`,
			new SimplePoint(right, top),
			true,
			MARKER_WIDTH,
			bottom - top,
		);
		// Set before the section is added, because the marker reads its entries, its choice and
		// its parent from here.
		dropdown.sectionProperties = { json: json!, parent: this, datePicker };
		this.sectionProperties.dropdownSection = dropdown;
		this.containerObject?.addSection(dropdown);
	}

	private removeDropdown(): void {
		const { dropdownSection } = this.sectionProperties;
		if (dropdownSection) this.containerObject?.removeSection(dropdownSection.name);
		this.sectionProperties.dropdownSection = undefined;
	}

	/**
	 * The flag stays set until a later description is taken in, which clears it.
	 */
	private askForPicture(): void {
		this.sectionProperties.picturePicker = true;
		if (app.map.wopi.EnableInsertRemoteImage) app.map.fire('postMessage', { msgId: 'UI_InsertGraphic' });
		else app.QFUtil.openFilePicker('insertgraphic');
	}
}
