/*
 * Holds one button of a column to the right of a group's band, and passes its press on to the
 * shared selection with the object's id and the role. The slot counts places down the column from
 * 0. A change of slot or band ends in a new placement, which turns the slot into a shift in CSS
 * pixels.
 */
import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { Range2D } from '../../geometry/Range2D';
import { selection } from '../selection';
import { ElementOnObject } from './ElementOnObject';
import { objectButton } from './objectButton';

export type GroupButtonRole = 'diagram' | 'enter' | 'leave' | 'ungroup';

const looks: Record<GroupButtonRole, [icon: string, text: () => string]> = {
	diagram: ['lc_editdiagram.svg', () => _('Edit Diagram')],
	enter: ['lc_entergroup.svg', () => _('Enter Group')],
	leave: ['lc_leavegroup.svg', () => _('Exit Group')],
	ungroup: ['lc_ungroup.svg', () => _('Ungroup')],
};

/** CSS pixels. */
const HEIGHT = 24;

/** One of the buttons in the column beside the band of a group. */
export class GroupButtonSection extends ElementOnObject {
	/** CSS pixels. */
	static readonly spaceBetween = 4;

	private readonly button: HTMLButtonElement;

	constructor(
		private readonly objectId: number,
		role: GroupButtonRole,
		private slot: number,
		band: Range2D,
	) {
		super(GroupButtonSection.nameFor(objectId, role), band, '');
		const [icon, text] = looks[role];
		this.button = objectButton(icon, text(), () => selection.pressTheGroupButton(objectId, role));
		this.getHTMLObject().append(this.button);
	}

	/**
	 * Static, since the constructor needs the name before `this` exists. Id and role together keep
	 * the names of a group's buttons apart.
	 */
	static nameFor(objectId: number, role: GroupButtonRole): string {
		return `group button ${objectId} ${role}`;
	}

	/** The room that one takes, in core pixels. */
	static step(): number {
		return (HEIGHT + GroupButtonSection.spaceBetween) * app.dpiScale;
	}

	standAt(slot: number, on: boolean): void {
		// Set before `follow`, whose placement reads it.
		this.slot = slot;
		this.button.disabled = !on;
		this.follow();
	}

	/** Its band may be elsewhere. */
	follow(): void {
		const band = selection.selectionSection?.bandBox(this.objectId);
		// Without a band the button stays where it was, even if its slot has changed.
		if (band) this.placeAt(band);
	}

	protected override placeElement(): void {
		super.placeElement();
		// At a `dpiScale` of 2 a step is 56 core pixels, so slot 2 lies 112 down, which is 56px.
		const [x, y] = [this.size[0], this.slot * GroupButtonSection.step()].map((core) => core / app.dpiScale);
		this.getHTMLObject().style.transform = `translate(${x + GroupButtonSection.spaceBetween}px, ${y}px)`;
	}
}
