/** Two buttons over a presentation: they lead to the slides before and behind that have comments. */

import { QFUtil } from '../../app/QFUtil';
import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import { Control } from '../Control';
import { Tooltip } from '../tooltips/Tooltip';
import type { CommentSection } from './CommentSection';
import './ScrollAnnotation.css';

export class ScrollAnnotation extends Control {
	private readonly bar = document.createElement('div');
	private buttonUp!: HTMLButtonElement;
	private buttonDown!: HTMLButtonElement;

	constructor(private readonly list: CommentSection) {
		super();
		this.bar.className = 'vexa-bar';
	}

	override onAdd(map: DocumentView): HTMLElement {
		this.buttonUp = this.addButton(map, 'searchprev', _('Previous slide with comments'), -1);
		this.buttonDown = this.addButton(map, 'searchnext', _('Next slide with comments'), 1);
		return this.bar;
	}

	private addButton(map: DocumentView, icon: string, label: string, direction: 1 | -1): HTMLButtonElement {
		const button = document.createElement('button');
		button.type = 'button';
		button.ariaLabel = button.dataset.vexatip = label;
		const image = document.createElement('img');
		image.alt = '';
		QFUtil.setImage(image, `lc_${icon}.svg`, map);
		Tooltip.attachEventListener(button, map);
		button.addEventListener('mousedown', (event) => event.preventDefault());
		button.addEventListener('click', ({ detail }) => {
			// Whoever pressed a key goes on with the keyboard.
			if (detail) this.list.goToPartWithComment(direction);
			else this.list.focusNextPart(direction);
		});
		button.append(image);
		this.bar.append(button);
		return button;
	}

	/** There is nowhere to go without comments on other slides. */
	update(): void {
		const [hasPrevious, hasNext] = ([-1, 1] as const).map(
			(direction) => this.list.findPartWithComment(direction) !== undefined,
		);
		this.buttonUp.disabled = !hasPrevious;
		this.buttonDown.disabled = !hasNext;
		this.bar.hidden = !hasPrevious && !hasNext;
	}

	/** For F6, where the slide itself has no comments. */
	focus(): boolean {
		const button = this.buttonDown.disabled ? this.buttonUp : this.buttonDown;
		button.focus({ preventScroll: true });
		return document.activeElement === button;
	}
}
