/*
 * Places a button beside a diagram's box that sends the command to edit it. Whether it can be
 * pressed is read once, on construction; placing it again only moves it.
 */
import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { Range2D } from '../../geometry/Range2D';
import { ElementOnObject } from './ElementOnObject';
import { objectButton } from './objectButton';

/** The button beside a selected diagram, where the server draws the page. */
export class DiagramButtonSection extends ElementOnObject {
	constructor(box: Range2D) {
		super('diagram button', box, '');
		const command = '.vyx:EditDiagram';
		const edit = () => app.map.sendVyxCommand(command);
		const button = objectButton('lc_editdiagram.svg', _('Edit Diagram'), edit);
		button.disabled = !app.map.stateChangeHandler.statusOf(command).isEnabled;
		this.getHTMLObject().append(button);
	}

	protected override placeElement(): void {
		// With a width of 300 core pixels and a `dpiScale` of 2, it moves 154px to the right.
		super.placeElement();
		this.getHTMLObject().style.transform = `translate(${this.size[0] / app.dpiScale + 4}px, 0)`;
	}
}
