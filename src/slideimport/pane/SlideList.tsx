/** The slides of a source in the import pane, in their sections. */

import { buildSlideSectionHeader, setHeaderCollapsed } from '../../control/slides/sections/sectionHeader';
import { _, _n } from '../../core/translate';
import { h } from '../../dom/markup';
import type { SlideImportSource, SourceThumbnail } from '../sources/SlideImportSource';
import { fill } from './fill';
import { setChildren, showText } from './inPlace';
import type { SlideImportPane } from './SlideImportPane';

/** A slide has its frame for as long as the source has the slide. */
interface SlideFrame {
	/**
	 * What a frame is found by when the slides change; its index may be another one by then.
	 */
	part: string;
	frame: HTMLElement;
	number: HTMLElement;
	canvas: HTMLCanvasElement;
	checkbox: HTMLElement;
	/** What the canvas shows. */
	drawn?: SourceThumbnail;
}

/**
 * Shows the slides of one source as a list box with section headers between them. update() matches
 * the existing frames to the source's slides by part, so a slide that moves keeps its element and
 * its drawn picture, and then refreshes headers, labels, thumbnails, tab stop and marks in that
 * order. Clicks, keys and drags are caught on the outer element and handed to the pane with the
 * slide's current index. The pane owns selection and focus index; updateMarks() and
 * updateTabStop() only show them.
 */
export class SlideList {
	readonly element: HTMLElement;
	/** Headers can't stand in a list box: it is an empty element to which the slides belong. */
	private readonly box = (
		<div class="slide-import-list-box" role="listbox" aria-multiselectable="true" />
	) as HTMLElement;
	/**
	 * In the order of source.slides: the position in this array is the slide's index everywhere in
	 * this class.
	 */
	private frames: SlideFrame[] = [];
	private headers: HTMLElement[] = [];
	/** What the headers were built from. */
	private builtSections = '';
	/**
	 * Only counts up, so a new frame can't get the id of one that was removed. aria-owns relies on
	 * ids that are unique.
	 */
	private nextId = 0;

	constructor(
		private readonly pane: SlideImportPane,
		private readonly source: SlideImportSource,
	) {
		this.element = (<div class="slide-import-list" data-source-id={source.id} />) as HTMLElement;
		this.onSlide('click', (event, index) => pane.onSlideClick(event, source, index));
		this.onSlide('keydown', (event) => pane.onListKeyDown(event, source));
		this.onSlide('dragstart', (event, index) => pane.onSlideDragStart(event, source, index));
	}

	/** Headers have keys and clicks of their own. */
	private onSlide<Type extends 'click' | 'keydown' | 'dragstart'>(
		type: Type,
		run: (event: HTMLElementEventMap[Type], index: number) => void,
	): void {
		this.element.addEventListener(type, (event) => {
			// Looked up when the event comes, so the index is right even after slides were added
			// or moved.
			const index = this.indexAt(event.target);
			if (index >= 0) run(event, index);
		});
	}

	private indexAt(target: EventTarget | null): number {
		const frame = (target as Element).closest('.slide-import-slide');
		// Outside of a slide, closest() gives null, which equals no frame, and the result is -1.
		return this.frames.findIndex((slide) => slide.frame === frame);
	}

	update(): void {
		const { source, box } = this;
		// Asked before anything moves, since removing or moving an element can take the focus from
		// it.
		const hadFocus = this.element.contains(document.activeElement);
		const known = new Map(this.frames.map((slide) => [slide.part, slide]));
		this.frames = source.slides.map((_slide, index) => {
			const part = source.slideParts[index];
			const slide = known.get(part) ?? this.createFrame(part);
			// A frame is handed out once. If parts a, b, c become b, c, d, then b and c keep
			// theirs, d gets a new one, and that of a leaves the page in setChildren(). Should a
			// part occur twice, the second slide gets a frame of its own.
			known.delete(part);
			return slide;
		});
		// Has to come before inOrder(), which takes the headers by the index of their section.
		this.updateHeaders();
		box.ariaLabel = fill(_('Slides in {0}'), source.name);
		box.setAttribute('aria-owns', this.frames.map(({ frame }) => frame.id).join(' '));
		setChildren(this.element, [...this.inOrder(), box]);
		for (const index of this.frames.keys()) this.updateFrame(index);
		this.updateTabStop();
		this.updateMarks();
		if (hadFocus && !this.element.contains(document.activeElement)) this.focusSlide(this.tabStop());
	}

	/** Each header stands before the first slide of its section. Empty sections share theirs with the next one. */
	private inOrder(): HTMLElement[] {
		const { sections } = this.source;
		let next = 0;
		return this.frames.flatMap(({ frame }, index) => {
			const first = next;
			// Needs sections sorted by startIndex. With starts 0, 3, 3, slide 0 takes the first
			// header, slides 1 and 2 take none, and slide 3 takes the other two.
			while (next < sections.length && sections[next].startIndex <= index) next++;
			return [...this.headers.slice(first, next), frame];
		});
	}

	/**
	 * The canvas starts as a blank of the expected size, marked as a skeleton until
	 * drawThumbnail() has a picture for it.
	 */
	private createFrame(part: string): SlideFrame {
		const { pane, source } = this;
		const size = pane.blankThumbnailSize(source);
		const number = (<span class="preview-slide-number" aria-hidden="true" />) as HTMLElement;
		const canvas = (
			<canvas class="preview-img slide-import-skeleton" width={size.width} height={size.height} />
		) as HTMLCanvasElement;
		const checkbox = (<span class="slide-import-checkbox" aria-hidden="true" />) as HTMLElement;
		const frame = (
			<div
				id={`slide-import-slide-${source.id}-${this.nextId++}`}
				class="preview-frame slide-import-slide"
				draggable="true"
			>
				{number}
				<span class="slide-import-thumb">
					{canvas}
					{checkbox}
				</span>
			</div>
		) as HTMLElement;
		frame.role = 'option';
		return { part, frame, number, canvas, checkbox };
	}

	/**
	 * A frame that was kept may stand at another index now, so all that depends on the index is
	 * written again.
	 */
	private updateFrame(index: number): void {
		const { pane, source } = this;
		const { frame, number } = this.frames[index];
		const { name } = source.slides[index];
		const place = fill(_('Slide {0}'), index + 1);
		// Who says what they see, says the number.
		const label = name ? `${place}, ${name}` : place;
		if (frame.ariaLabel !== label) frame.ariaLabel = label;
		frame.dataset.vexatip = name || place;
		frame.dataset.index = String(index);
		showText(number, String(index + 1));
		frame.classList.toggle('section-collapsed', pane.isSlideCollapsed(source, index));
		this.drawThumbnail(index);
	}

	/**
	 * Does nothing without a frame or thumbnail, or if this very thumbnail object is already
	 * drawn. Until a new one comes, the old picture stays.
	 */
	drawThumbnail(index: number): void {
		const slide = this.frames[index];
		const thumbnail = this.source.thumbnails.get(index);
		if (!slide || !thumbnail || slide.drawn === thumbnail) return;
		const { picture } = thumbnail;
		const { canvas } = slide;
		slide.drawn = thumbnail;
		// Setting the size clears a canvas, so this must come before the drawing.
		Object.assign(canvas, { width: picture.width, height: picture.height });
		canvas.getContext('2d')!.drawImage(picture, 0, 0);
		canvas.classList.remove('slide-import-skeleton');
	}

	// --- Sections

	private updateHeaders(): void {
		const { pane, source } = this;
		const { sections, collapsedSections } = source;
		const key = JSON.stringify(sections);
		// The headers are replaced only if a section has changed, so that the keyboard can stay on
		// one. Their handlers hold the section's index, which is safe to keep because another
		// order gives another key.
		if (key !== this.builtSections) {
			this.builtSections = key;
			this.headers = sections.map(({ name, slideCount }, index) =>
				buildSlideSectionHeader(
					name,
					index,
					false,
					{ onToggle: () => pane.toggleSectionCollapse(source, index), onSelect() {} },
					_n('%n slide', '%n slides', slideCount),
					{
						rowToggles: true,
						pick: {
							checked: false,
							partial: false,
							label: fill(_('Select the slides of {0}'), name),
							onPick: () => pane.toggleSectionPick(source, index),
						},
					},
				),
			);
		}
		for (const [index, header] of this.headers.entries()) {
			// New headers are built open and get their real state here. Folding isn't part of the
			// key, so this runs every time.
			setHeaderCollapsed(header, collapsedSections.has(sections[index].name));
		}
	}

	// --- What is picked, and where the keyboard is

	updateMarks(): void {
		const { pane, source } = this;
		// session.selection belongs to the active source. In the others no slide is marked, even
		// if pane.picks remembers some for them.
		const picked = pane.isActive(source) ? pane.session.selection : new Set<number>();
		for (const [index, { frame, canvas, checkbox }] of this.frames.entries()) {
			const isPicked = picked.has(index);
			frame.ariaSelected = String(isPicked);
			canvas.classList.toggle('preview-img-selectedpart', isPicked);
			checkbox.classList.toggle('checked', isPicked);
		}
		for (const [index, header] of this.headers.entries()) {
			const pick = pane.sectionPick(source, index);
			const box = header.querySelector<HTMLInputElement>('.slide-section-pick')!;
			box.checked = pick === 'all';
			// A section picked in part shows the mixed state: unchecked, but indeterminate.
			box.indeterminate = pick === 'some';
			header.querySelector('.slide-section-name')!.classList.toggle('selected', pick === 'all');
		}
	}

	/** The one slide that Tab leads to. */
	private tabStop(): number {
		// focusIndex counts in the active source; in any other, Tab leads to the first slide.
		return this.pane.isActive(this.source) ? this.pane.focusIndex : 0;
	}

	updateTabStop(): void {
		const stop = this.tabStop();
		for (const [index, { frame }] of this.frames.entries()) frame.tabIndex = index === stop ? 0 : -1;
	}

	/**
	 * An index without a frame is ignored, as when the source has no slides left.
	 */
	focusSlide(index: number): void {
		this.frames[index]?.frame.focus();
	}
}
