/** What the ribbon of presentations leaves to the server: the galleries of effects, and how long a transition takes. */

import type { IconViewJSON } from '../../src/protocol/dialogs/iconViews';
import type { WidgetJSON } from '../../src/protocol/dialogs/widgets';
import { type WidgetEvent, WindowId } from '../../src/protocol/dialogs/windows';
import { VYXKey } from '../../src/protocol/keys';
import { type DialogContent, DialogWindow } from '../dialogs/DialogWindow';
import { pictureOfEffect, type SlideEffects } from './effects';
import { chooseEffect, chosenKind } from './effects/choosing';
import { presets } from './effects/presets';
import type { SlidesView } from './SlidesView';
import { durationOf, transitions, waysOf } from './transitions';
import { changeSlides, editOf, slideOf } from './wholeSlides';

/**
 * The keys are the ids of the widgets, and `kind` names the field of `Shown` that holds the
 * choice. The order of `effects` matters, because clients and server name an entry by its
 * position.
 */
const galleries = {
	transitioneffects: { kind: 'transition', label: 'Transitions', effects: transitions },
	animationeffects: {
		kind: 'animation',
		label: 'Animations',
		effects: { none: { text: 'None', path: '' }, ...presets },
	},
} as const;
type Gallery = keyof typeof galleries;

const DURATION = 'transitionduration';
const NEXT = 'transitionnext';
const WAY = 'transitionway';
const TO_ALL = 'transitiontoall';
/**
 * In seconds, like the longest pause. Both limits are given to the fields and applied again to
 * what comes back.
 */
const LONGEST = 60;
const LONGEST_PAUSE = 3600;

/** How the slide comes, and what moves on it. */
type Shown = SlideEffects & { animation?: string };

/**
 * Choices go in a circle: `onEvent` writes them to the document, and `onDocumentChange` compares
 * the current slide with what the page last got and sends what differs. So the widgets also follow
 * when the slide or its effects change in another way.
 */
export class EffectGalleries extends DialogWindow<SlidesView> {
	override readonly id = WindowId.Notebookbar;
	protected override readonly jsontype = 'notebookbar';
	/** As the page has them. */
	private shown?: Shown;
	/**
	 * The position last selected, in either gallery. Activating an entry or pressing a key on it
	 * uses this, so the selection has to arrive first.
	 */
	private selected = 0;

	protected override describe(): DialogContent {
		return { type: 'container', children: this.widgets() };
	}

	private widgets(): WidgetJSON[] {
		return [
			...(Object.keys(galleries) as Gallery[]).map((id) => this.gallery(id)),
			this.ways(),
			this.duration(),
			this.next(),
		];
	}

	private gallery(id: Gallery): IconViewJSON {
		const { label, effects } = galleries[id];
		return {
			type: 'iconview',
			id,
			aria: { label },
			singleclickactivate: true,
			textWithIconEnabled: true,
			entries: Object.values(effects).map((effect, row) => ({
				row,
				text: effect.text,
				image: pictureOfEffect(effect),
				selected: row === this.positionIn(id),
			})),
		};
	}

	private positionIn(id: Gallery): number {
		const { kind, effects } = galleries[id];
		// An effect that is missing or unknown gives -1, which becomes the first entry.
		return Math.max(0, Object.keys(effects).indexOf(this.shown?.[kind] ?? ''));
	}

	/** From which side it comes, or in which form. */
	private ways(): WidgetJSON {
		// The list is hidden when there is no more than one way to choose.
		const ways = waysOf(this.shown ?? {});
		return {
			type: 'listbox',
			id: WAY,
			entries: ways.map(({ text }) => text),
			selectedEntries: [this.shown?.way || '0'],
			visible: ways.length > 1,
			aria: { label: 'Effect Options' },
		};
	}

	private duration(): WidgetJSON {
		return {
			type: 'metricfield',
			id: DURATION,
			value: Number(durationOf(this.shown ?? {})),
			unit: 's',
			min: 0,
			max: LONGEST,
			step: 0.5,
			aria: { label: 'Duration' },
		};
	}

	/** None is for slides that wait for a click. */
	private next(): WidgetJSON {
		return {
			type: 'metricfield',
			id: NEXT,
			value: Number(this.shown?.next || 0),
			unit: 's',
			min: 0,
			max: LONGEST_PAUSE,
			step: 1,
			aria: { label: 'Next Slide After' },
		};
	}

	override onEvent({ id, cmd, data }: WidgetEvent): void {
		// What isn't a number becomes 0, and the rest is brought into range: "75" gives 60 and
		// "-2" gives 0.
		if (id === DURATION && cmd === 'change')
			this.set({ duration: String(Math.min(LONGEST, Math.max(0, Number(data) || 0))) });
		if (id === NEXT && cmd === 'value') {
			// `parseFloat` ignores a unit behind the number, so "5 s" gives 5. Zero is stored as
			// an empty text, which means waiting for a click.
			const seconds = Math.min(LONGEST_PAUSE, Math.max(0, Number.parseFloat(data) || 0));
			this.set({ next: seconds ? String(seconds) : '' });
		}
		// Reads the position at the start of the data, so "2;Left" gives "2". The first way, 0, is
		// stored as an empty text, and `ways` turns that back into "0".
		if (id === WAY && cmd === 'selected') this.set({ way: String(Number.parseInt(data, 10) || '') });
		if (id === TO_ALL && cmd === 'click') this.setForAll();
		// The rest is for the galleries. It also makes the cast of `id` below hold.
		if (!Object.hasOwn(galleries, id)) return;
		if (cmd === 'select') this.selected = Number(data);
		const isKey = cmd === 'keypress' && [VYXKey.RETURN, VYXKey.SPACE].includes(Number(data));
		const { kind, effects } = galleries[id as Gallery];
		const chosen = Object.keys(effects)[this.selected];
		if (!chosen || !(cmd === 'activate' || isKey)) return;
		// An animation is not among the effects written to the slide, so it takes its own path. A
		// new transition clears the way, which belonged to the one before.
		if (kind === 'animation') chooseEffect(this.view, chosen);
		else this.set({ transition: chosen, way: '' });
	}

	private set(effects: SlideEffects): void {
		changeSlides(this.view, (edit, slide) => this.view.document.setEffects(edit, slide, effects));
	}

	private setForAll(): void {
		const { view } = this;
		const effects = slideOf(view)?.effects ?? {};
		// Fields that are missing here are filled in, so that the other slides lose theirs as
		// well: if this slide has no transition, the others get 'none'.
		const { transition = 'none', way = '', next = '' } = effects;
		const duration = durationOf(effects);
		// One edit serves for all slides.
		const edit = editOf(view);
		for (const slide of view.document.slides)
			view.document.setEffects(edit, slide, { transition, way, duration, next });
	}

	override onDocumentChange(): void {
		const slide = slideOf(this.view);
		// Without a slide the page keeps what it had.
		const effects = slide ? { ...slide.effects, animation: chosenKind(this.view) } : (this.shown ?? {});
		const { shown } = this;
		if (JSON.stringify(effects) === JSON.stringify(shown)) return;
		// Set before anything is sent, because the widgets are built from it.
		this.shown = effects;
		// The first time the widgets are sent whole; later just the choices that changed.
		if (!shown) for (const widget of this.widgets()) this.update(widget);
		else this.showChoices(shown);
	}

	private showChoices(before: Shown): void {
		for (const id of Object.keys(galleries) as Gallery[]) {
			const { kind } = galleries[id];
			const isOther = before[kind] !== this.shown![kind];
			// Moves the selection by an order, which spares sending the gallery with its pictures
			// again.
			if (isOther) this.order({ control_id: id, action_type: 'select', position: this.positionIn(id) });
		}
		// The ways depend on the transition, so a change of either renews the list.
		if (before.transition !== this.shown!.transition || before.way !== this.shown!.way)
			this.update(this.ways());
		// Compares what `durationOf` gives rather than the stored fields, since that is what the
		// widget shows.
		if (durationOf(before) !== durationOf(this.shown!)) this.update(this.duration());
		if (before.next !== this.shown!.next) this.update(this.next());
	}
}
