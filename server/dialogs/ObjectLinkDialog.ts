/** Where a click on the selected objects of a slide leads in a show: to another slide, or to an address. */

import type { WidgetEvent } from '../../src/protocol/dialogs/windows';
import type { Selected } from '../objects/commands/ObjectCommand';
import { editObjects } from '../objects/editing';
import type { ObjectsView } from '../objects/ObjectsView';
import type { SlidesDocument } from '../slides/SlidesDocument';
import { LinkDialog } from './LinkDialog';

export class ObjectLinkDialog extends LinkDialog<ObjectsView> {
	/** As they are offered: others may put some between them meanwhile. */
	private readonly slides: readonly { id: string; name: string }[];
	/**
	 * The id of the chosen slide, or undefined for "None". It decides whether the address counts.
	 */
	private slide?: string;

	constructor(private readonly selected: Selected) {
		super(selected.view);
		const { slides } = selected.view.document as unknown as SlidesDocument;
		this.slides = slides.map(({ id, name, text }, at) => ({
			id,
			name: `${at + 1}. ${name.value || text.paragraphs[0].text}`,
		}));
		// With several objects, the link of the first one fills the window. One to a slide is "#"
		// and its id. When that slide is not found, "None" is chosen and the address stays empty.
		const { link = '' } = selected.objects[0].fields;
		this.slide = this.slides.find(({ id }) => link === `#${id}`)?.id;
		if (!link.startsWith('#')) this.address = link;
	}

	protected override firstRow() {
		// A slide that isn't found gives -1 + 1 = 0, the place of "None". The third slide gives 3.
		const chosen = this.slides.findIndex(({ id }) => id === this.slide) + 1;
		const entries = ['None', ...this.slides.map(({ name }) => name)];
		const label = this.view.document.type === 'drawing' ? '~Page:' : '~Slide:';
		return { label, widget: { type: 'listbox', id: 'slide', entries, selectedEntries: [String(chosen)] } };
	}

	protected override get takesAddress(): boolean {
		return this.slide === undefined;
	}

	protected override get link(): string | undefined {
		if (this.slide) return `#${this.slide}`;
		// The "#" is kept for slides, so an address typed with it counts as none, and OK leaves
		// the window open.
		return this.address.trim().startsWith('#') ? undefined : super.link;
	}

	override onEvent(event: WidgetEvent): void {
		if (event.id === 'slide' && event.cmd === 'selected') {
			// The reverse of the places above: 3 reads index 2, and 0 reads index -1, which is
			// undefined and so "None".
			this.slide = this.slides[Number.parseInt(event.data, 10) - 1]?.id;
			this.updateAddress();
		}
		super.onEvent(event);
	}

	protected override apply(link: string | undefined): void {
		const { view, page, objects } = this.selected;
		// The objects are looked up again by their ids when the link is applied, and nothing is
		// changed if none is found.
		const present = page.find(objects.map(({ id }) => id));
		if (present.length) page.changeAll(editObjects(view), new Map(present.map((each) => [each, { link }])));
	}
}
