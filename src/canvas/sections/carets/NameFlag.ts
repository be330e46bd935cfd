/**
 * The name of another person, at the mark that shows where they work. It is a page element; the section moves it as
 * the canvas is painted, so that both move together.
 */

import { app } from '../../../core/app';
import { CanvasSectionObject } from '../../CanvasSectionObject';
import { CSections } from '../../CSections';
import './NameFlag.css';

const SHOWN_TIME = 3000;
/** CSS pixels, as in the style sheet. */
const HEIGHT = 18;

/** What carries a flag. */
interface Mark extends CanvasSectionObject {
	readonly outset: number;
}

export class NameFlag extends CanvasSectionObject {
	private static readonly flags = new Map<Mark, NameFlag>();

	override interactable = false;

	private readonly element = document.createElement('div');
	private width = 0;
	private timer?: number;

	private constructor(
		private readonly mark: Mark,
		username: string,
		color: string,
	) {
		super(`name of ${mark.name}`, CSections.HTMLObject);
		this.element.className = 'tarnel-cursor-header';
		this.element.textContent = username;
		this.element.style.backgroundColor = color;
	}

	/** Shows the name, or goes on showing it, for a while or until it is lowered. */
	static raise(mark: Mark, username: string, color: string, stays = false): void {
		let flag = NameFlag.flags.get(mark);
		if (!flag) {
			flag = new NameFlag(mark, username, color);
			NameFlag.flags.set(mark, flag);
			app.sectionContainer.addSection(flag);
		}
		app.timerRegistry.clearTimeout(flag.timer);
		if (stays) return;
		flag.timer = app.timerRegistry.setTimeout('cursorheader', () => NameFlag.lower(mark), SHOWN_TIME);
	}

	static lower(mark: Mark): void {
		const flag = NameFlag.flags.get(mark);
		if (flag) app.sectionContainer.removeSection(flag.name);
	}

	override onInitialize(): void {
		app.map.getCursorOverlayContainer()?.append(this.element);
		this.width = this.element.offsetWidth;
		this.element.hidden = true;
	}

	override onRemove(): void {
		NameFlag.flags.delete(this.mark);
		app.timerRegistry.clearTimeout(this.timer);
		this.element.remove();
	}

	/** Above the mark, or below it where there is no room. */
	override onDraw(): void {
		const { mark, element, width } = this;
		element.hidden = !mark.isInSight();
		if (element.hidden) return;
		const { dpiScale } = app;
		const outset = mark.outset / dpiScale;
		const left = mark.myTopLeft[0] / dpiScale - outset;
		const top = mark.myTopLeft[1] / dpiScale;
		const isBelow = top < HEIGHT;
		element.classList.toggle('below', isBelow);
		element.style.left = `${Math.max(0, Math.min(left, this.containerObject!.width / dpiScale - width))}px`;
		element.style.top = `${isBelow ? top + mark.size[1] / dpiScale : top - HEIGHT}px`;
	}
}
