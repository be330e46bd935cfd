/** The ruler above the pages: their margins, and the indents and tab stops of the paragraph at the caret. */

import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import type { ParagraphIndents } from '../../protocol/rulers';
import { LEAST_ROOM, Ruler, type ToldLengths } from './Ruler';
import type { RulerMarker } from './RulerMarker';

interface TabStop {
	/** From the indent before the text. */
	position: number;
	/**
	 * Missing only until addMarker has returned, as the marker's functions need the stop to exist
	 * before it.
	 */
	marker?: RulerMarker;
}

/**
 * The markers keep no lengths themselves: they read and write the fields here through functions.
 * So the page and the indents are changed in place and never replaced, and a new reading needs
 * only a new layout to show.
 */
export class HorizontalRuler extends Ruler {
	/** In a paragraph from the right, what is named left is on its right side. */
	private readonly _indents: ParagraphIndents = { left: 0, right: 0, firstLine: 0 };
	private _isRightToLeft = false;
	private readonly _tabStops: TabStop[] = [];

	constructor(map: DocumentView, told: ToldLengths) {
		super(map, told, false, _('Horizontal ruler'));
		map.on('rulerupdate', this.takeNews, this, map.signal);
		map.on('tabstoplistupdate', this.takeNews, this, map.signal);
		this.addMargins(_('Left margin'), _('Right margin'), ({ before: left, after: right }) => ({
			left,
			right,
		}));
		this._addIndents();
		this.element.addEventListener('pointerdown', (event) => this._onPress(event));
		// Fields of this class exist only after super() has returned, so the first reading can't
		// happen in the constructor of Ruler.
		this.readLengths();
	}

	override readLengths(): void {
		const { horizontal, tabStops } = this.told;
		const { pageWidth = 0, left = 0, right = 0 } = horizontal ?? {};
		Object.assign(this.page, { length: pageWidth, before: left, after: right });
		// Without a known value the indents stay as they were, since Object.assign passes over
		// undefined.
		Object.assign(this._indents, this.map.stateChangeHandler.getItemValue('.vyx:LeftRightParaMargin'));
		this._isRightToLeft = this.map.stateChangeHandler.getItemValue('.vyx:ParaRightToLeft') === 'true';
		// Markers are reused by index. If three are shown and one is told, the last two go; if
		// more are told, new ones start at 0 and get their positions in the loop below.
		while (this._tabStops.length > tabStops.length) this.removeMarker(this._tabStops.pop()!.marker!);
		while (this._tabStops.length < tabStops.length) this._makeTabStop();
		for (const [at, stop] of this._tabStops.entries()) stop.position = tabStops[at];
		this.lay();
	}

	private _addIndents(): void {
		const { page, _indents: indents } = this;
		/** Between the margins, as far as indents may take it. */
		const room = () => page.length - page.before - page.after - LEAST_ROOM / 2;
		// Worked out at each call, as the lengths change. On a page of 21000 with margins of 2000
		// the room is 15730. With a right indent of 500 and a first line of -500, the left indent
		// may go from 500 to 15230: any less would push the first line into the margin.
		const limits: Record<keyof ParagraphIndents, () => [least: number, most: number]> = {
			firstLine: () => [-indents.left, room() - indents.left - indents.right],
			// The first line goes along.
			left: () => [Math.max(0, -indents.firstLine), room() - indents.right - Math.max(0, indents.firstLine)],
			// A first line that hangs out takes no room from the right indent, so only a positive
			// one counts.
			right: () => [0, room() - indents.left - Math.max(0, indents.firstLine)],
		};
		const add = (
			kind: string,
			label: string,
			name: () => keyof ParagraphIndents,
			place: Pick<RulerMarker['marked'], 'origin' | 'growsBack'>,
		) =>
			this.addMarker({
				kind,
				label,
				group: 'indents',
				// The name is asked for each time, because the direction of the paragraph may
				// change while the marker stays.
				value: () => indents[name()],
				limits: () => limits[name()](),
				set: (value) => {
					indents[name()] = value;
				},
				send: () => this._sendIndents(),
				...place,
			});
		add('first-line', _('First line indent'), () => 'firstLine', this._fromTabOrigin);
		// This marker stays at the left side of the page, so from right to left it stands for the
		// indent named right.
		add('left-indent', _('Left indent'), () => (this._isRightToLeft ? 'right' : 'left'), {
			origin: () => page.before,
		});
		add('right-indent', _('Right indent'), () => (this._isRightToLeft ? 'left' : 'right'), {
			origin: () => page.length - page.after,
			growsBack: () => true,
		});
	}

	private _sendIndents(): void {
		const { left, right, firstLine } = this._indents;
		const long = (value: number) => ({ type: 'long', value });
		// All three go together, even if only one has moved.
		this.map.sendVyxCommand('.vyx:LeftRightParaMargin', {
			Left: long(left),
			Right: long(right),
			FirstLine: long(firstLine),
		});
	}

	/** From where tab stops count. */
	private get _tabOrigin(): number {
		const { page, _indents: indents } = this;
		// With a left margin of 2000 and an indent of 1000 this is 3000; from right to left, on a
		// page of 21000 with a right margin of 2000, it is 18000.
		return this._isRightToLeft ? page.length - page.after - indents.left : page.before + indents.left;
	}

	private readonly _fromTabOrigin = {
		origin: () => this._tabOrigin,
		growsBack: () => this._isRightToLeft,
	};

	/**
	 * Sends nothing itself. The position 0 lies below the least that the limits allow and is meant
	 * to be replaced by the caller.
	 */
	private _makeTabStop(): RulerMarker {
		const { page } = this;
		const stop: TabStop = { position: 0 };
		const marker = this.addMarker({
			kind: 'tab-stop',
			label: _('Tab stop'),
			value: () => stop.position,
			...this._fromTabOrigin,
			limits: () => [1, page.length - page.before - page.after - this._indents.left],
			set: (value) => {
				stop.position = value;
			},
			send: () => this._sendTabStops(),
			remove: () => {
				// The stop leaves the list before the list is sent, and its index is looked up
				// only now, as others may have gone before it.
				this._tabStops.splice(this._tabStops.indexOf(stop), 1);
				this.removeMarker(marker);
				this._sendTabStops();
			},
		});
		stop.marker = marker;
		this._tabStops.push(stop);
		return marker;
	}

	private _sendTabStops(): void {
		// Stops at 1000 and 2500 become "1000,2500", in the order of the list, where a new one
		// stands last.
		const value = this._tabStops.map(({ position }) => position).join();
		this.map.sendVyxCommand('.vyx:TabStops', { Positions: { type: 'string', value } });
	}

	/** A press on the scale sets a tab stop, which follows the pointer. */
	private _onPress(event: PointerEvent): void {
		const place = this.placeOf(event);
		const { page, _tabOrigin: start } = this;
		// Both ends are excluded, and the side of the indent depends on the direction: the text
		// reaches from the tab origin to the opposite margin.
		const isInText = this._isRightToLeft
			? place > page.before && place < start
			: place > start && place < page.length - page.after;
		if (event.button === 0 && isInText && this.map.isEditMode()) this._makeTabStop().follow(event, true);
	}
}
