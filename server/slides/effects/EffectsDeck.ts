/** The effects of the slide beside it: in which order they play, and when. What is changed here is done at once. */

import type { TreeViewJSON } from '../../../src/protocol/dialogs/trees';
import type { WidgetJSON } from '../../../src/protocol/dialogs/widgets';
import type { WidgetEvent } from '../../../src/protocol/dialogs/windows';
import { panel, place, SidebarDeck, withLabels } from '../../dialogs/sidebar/SidebarDeck';
import { drawMotionPath } from '../../objects/creating/motions';
import { editObjects } from '../../objects/editing';
import type { ObjectPage } from '../../objects/ObjectPage';
import type { PageObject } from '../../objects/PageObject';
import { nameOf } from '../../objects/Selection';
import { Translator } from '../../translation/Translator';
import type { SlidesView } from '../SlidesView';
import { slideOf } from '../wholeSlides';
import { chosenEffects } from './choosing';
import type { EffectChange, PageEffect } from './EffectList';
import { durationOf, presetOf } from './presets';

const LIST = 'effects';
/** Seconds. */
const LONGEST = 600;
/** Letters of an object's text, beside its name. */
const LONGEST_WORDS = 30;
/** Always enabled: one that no longer was would lose the focus, and the next key would go to the slide. */
const buttons = [
	{ type: 'pushbutton', id: 'effect-up', text: 'Earlier' },
	{ type: 'pushbutton', id: 'effect-down', text: 'Later' },
	{ type: 'pushbutton', id: 'effect-remove', text: 'Remove' },
];
/** What the selected objects move along can be drawn by hand. */
const paths = [
	{ type: 'pushbutton', id: 'effect-draw-curve', text: 'Curve' },
	{ type: 'pushbutton', id: 'effect-draw-polygon', text: 'Polygon' },
	{ type: 'pushbutton', id: 'effect-draw-freeform', text: 'Freeform Line' },
];
/** After these come clicks on objects. */
const starts = [
	{ text: 'On Click', start: undefined },
	{ text: 'With Previous', start: 'with' },
	{ text: 'After Previous', start: 'after' },
] as const;

export class EffectsDeck extends SidebarDeck<SlidesView> {
	protected override readonly name = 'SdCustomAnimationDeck';
	protected override readonly title = 'Order and Timing';
	private chosen?: PageEffect;
	/** The highest id of those that there were. */
	private newest = Math.max(0, ...this.effects.map(({ id }) => id));

	private get page(): ObjectPage | undefined {
		return slideOf(this.view)?.objects;
	}

	private get effects(): PageEffect[] {
		return this.page?.effects.present ?? [];
	}

	/** One of them, as long as there is any. */
	private get selected(): PageEffect | undefined {
		const { effects, chosen } = this;
		return effects.find((effect) => effect === chosen) ?? effects[0];
	}

	/** Who gives an object an effect sets its time next. */
	override onDocumentChange(): void {
		for (const effect of chosenEffects(this.view)) {
			if (effect.id <= this.newest) continue;
			this.newest = effect.id;
			this.chosen = effect;
		}
		super.onDocumentChange();
	}

	protected override panels(): WidgetJSON[] {
		const [list, ...fields] = this.followers();
		const timing = withLabels(fields, ['Start', 'Delay', 'Duration']);
		return [
			panel('EffectOrderPanel', 'Effects', [
				list,
				{ type: 'container', id: 'effect-buttons', children: buttons },
			]),
			panel('EffectTimingPanel', 'Timing', [{ type: 'grid', id: 'effect-timing', children: timing }]),
			panel('EffectPathPanel', 'Motion Path', paths),
		];
	}

	protected override followers(): WidgetJSON[] {
		return [this.list(), ...this.timing(this.selected?.fields)];
	}

	private list(): TreeViewJSON {
		const { effects, selected, page } = this;
		let clicks = 0;
		/** The click with which it begins, alone or together with others. */
		let click = '';
		const entries = effects.map((effect) => {
			const { kind, start, object } = effect.fields;
			const [target] = page!.find([object]);
			const [source] = typeof start === 'number' ? page!.find([start]) : [];
			if (source) click = `${this.nameOf(source)}: `;
			else if (start !== 'with' && start !== 'after') click = `${++clicks}. `;
			const name = Translator.say(this.view.language, presetOf(kind)?.text ?? kind);
			const text = `${click}${name}, ${this.nameOf(target)}`;
			return { row: effect.id, text, columns: [{ text }], selected: effect === selected };
		});
		return { type: 'treelistbox', id: LIST, aria: { label: 'Effects' }, entries };
	}

	/** One without a name is known by its words. */
	private nameOf(object: PageObject): string {
		const name = nameOf(object, this.view.language);
		const words = object.text?.paragraphs.find(({ text }) => text.trim())?.text.trim();
		if (object.fields.name || !words) return name;
		return `${name} (${words.length > LONGEST_WORDS ? `${words.slice(0, LONGEST_WORDS)}…` : words})`;
	}

	private timing(fields?: PageEffect['fields']): WidgetJSON[] {
		const { objects = [] } = this.page ?? {};
		const start = fields?.start;
		const source = objects.findIndex(({ id }) => id === start);
		// Where that object is gone, any click will do.
		const chosen = source < 0 ? starts.findIndex((each) => each.start === start) : starts.length + source;
		const seconds = { type: 'metricfield', unit: 's', min: 0, max: LONGEST, step: 0.5 };
		const usual = fields && presetOf(fields.kind)?.duration;
		return [
			{
				...place('effect-start', 0),
				type: 'listbox',
				entries: [
					...starts.map(({ text }) => text),
					...objects.map((object) =>
						Translator.say(this.view.language, 'On Click of %1', this.nameOf(object)),
					),
				],
				selectedEntries: [String(Math.max(0, chosen))],
				enabled: fields !== undefined,
			},
			{ ...place('effect-delay', 1), ...seconds, value: fields?.delay ?? 0, enabled: fields !== undefined },
			{
				...place('effect-duration', 2),
				...seconds,
				value: fields ? durationOf(fields) : 0,
				enabled: usual !== undefined,
			},
		];
	}

	override onEvent({ id, cmd, data }: WidgetEvent): void {
		if (id === LIST) {
			if (cmd !== 'select') return;
			this.chosen = this.effects.find((effect) => String(effect.id) === data);
			// Several may have the same name: so people see which one it is about.
			if (this.chosen) this.view.objectSelection.select([this.chosen.object]);
			return;
		}
		const kind = cmd === 'click' ? /^effect-draw-(\w+)$/.exec(id)?.[1] : undefined;
		if (kind) drawMotionPath(this.view, kind);
		const { page, selected } = this;
		if (kind || !page || !selected) return;
		this.chosen = selected;
		const change = (fields: EffectChange) => page.effects.change(editObjects(this.view), selected, fields);
		const value = Number.parseFloat(data);
		if (cmd === 'click') this.press(id, page, selected);
		else if (id === 'effect-start' && cmd === 'selected' && value >= 0) {
			change({
				start: value < starts.length ? starts[value].start : page.objects[value - starts.length]?.id,
			});
		} else if (cmd === 'value' && value >= 0 && value <= LONGEST) {
			if (id === 'effect-delay') change({ delay: value || undefined });
			if (id === 'effect-duration') change({ duration: value });
		}
	}

	private press(id: string, page: ObjectPage, selected: PageEffect): void {
		const { effects } = this;
		const at = effects.indexOf(selected);
		if (id === 'effect-up' && at > 0) page.effects.move(editObjects(this.view), selected, -1);
		if (id === 'effect-down' && at < effects.length - 1)
			page.effects.move(editObjects(this.view), selected, 1);
		if (id !== 'effect-remove') return;
		this.chosen = effects[at + 1] ?? effects[at - 1];
		page.effects.remove(editObjects(this.view), [selected]);
	}
}
