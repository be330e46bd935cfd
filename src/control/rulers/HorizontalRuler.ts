/** The ruler above the pages: their margins, and the indents and tab stops of the paragraph at the caret. */

import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import type { ParagraphIndents } from '../../protocol/rulers';
import { LEAST_ROOM, Ruler, type ToldLengths } from './Ruler';
import type { RulerMarker } from './RulerMarker';

interface TabStop {
	/** From the left indent. */
	position: number;
	marker?: RulerMarker;
}

export class HorizontalRuler extends Ruler {
	private readonly _indents: ParagraphIndents = { left: 0, right: 0, firstLine: 0 };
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
		this.readLengths();
	}

	override readLengths(): void {
		const { horizontal, tabStops } = this.told;
		const { pageWidth = 0, left = 0, right = 0 } = horizontal ?? {};
		Object.assign(this.page, { length: pageWidth, before: left, after: right });
		Object.assign(this._indents, this.map.stateChangeHandler.getItemValue('.vyx:LeftRightParaMargin'));
		while (this._tabStops.length > tabStops.length) this.removeMarker(this._tabStops.pop()!.marker!);
		while (this._tabStops.length < tabStops.length) this._makeTabStop();
		for (const [at, stop] of this._tabStops.entries()) stop.position = tabStops[at];
		this.lay();
	}

	private _addIndents(): void {
		const { page, _indents: indents } = this;
		/** Between the margins, as far as indents may take it. */
		const room = () => page.length - page.before - page.after - LEAST_ROOM / 2;
		const add = (
			kind: string,
			label: string,
			name: keyof ParagraphIndents,
			place: Pick<RulerMarker['marked'], 'origin' | 'growsBack' | 'limits'>,
		) =>
			this.addMarker({
				kind,
				label,
				group: 'indents',
				value: () => indents[name],
				set: (value) => {
					indents[name] = value;
				},
				send: () => this._sendIndents(),
				...place,
			});
		add('first-line', _('First line indent'), 'firstLine', {
			origin: () => this._tabOrigin,
			limits: () => [-indents.left, room() - indents.left - indents.right],
		});
		add('left-indent', _('Left indent'), 'left', {
			origin: () => page.before,
			// The first line goes along.
			limits: () => [
				Math.max(0, -indents.firstLine),
				room() - indents.right - Math.max(0, indents.firstLine),
			],
		});
		add('right-indent', _('Right indent'), 'right', {
			origin: () => page.length - page.after,
			growsBack: true,
			limits: () => [0, room() - indents.left - Math.max(0, indents.firstLine)],
		});
	}

	private _sendIndents(): void {
		const { left, right, firstLine } = this._indents;
		const long = (value: number) => ({ type: 'long', value });
		this.map.sendVyxCommand('.vyx:LeftRightParaMargin', {
			Left: long(left),
			Right: long(right),
			FirstLine: long(firstLine),
		});
	}

	/** From where tab stops count. */
	private get _tabOrigin(): number {
		return this.page.before + this._indents.left;
	}

	private _makeTabStop(): RulerMarker {
		const { page } = this;
		const stop: TabStop = { position: 0 };
		const marker = this.addMarker({
			kind: 'tab-stop',
			label: _('Tab stop'),
			value: () => stop.position,
			origin: () => this._tabOrigin,
			limits: () => [1, page.length - page.after - this._tabOrigin],
			set: (value) => {
				stop.position = value;
			},
			send: () => this._sendTabStops(),
			remove: () => {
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
		const value = this._tabStops.map(({ position }) => position).join();
		this.map.sendVyxCommand('.vyx:TabStops', { Positions: { type: 'string', value } });
	}

	/** A press on the scale sets a tab stop, which follows the pointer. */
	private _onPress(event: PointerEvent): void {
		const place = this.placeOf(event);
		const isInText = place > this._tabOrigin && place < this.page.length - this.page.after;
		if (event.button === 0 && isInText && this.map.isEditMode()) this._makeTabStop().follow(event, true);
	}
}
