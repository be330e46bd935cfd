import { QFUtil } from '../../app/QFUtil';
import { app } from '../../core/app';
import './objectElements.css';

/** A small button beside an object. The ribbon has the same commands for the keyboard. */
export function objectButton(icon: string, text: string, press: () => void): HTMLButtonElement {
	const button = document.createElement('button');
	button.type = 'button';
	button.tabIndex = -1;
	button.className = 'object-button';
	button.ariaLabel = button.dataset.vexatip = text;
	const image = document.createElement('img');
	image.alt = '';
	QFUtil.setImage(image, icon, app.map);
	button.append(image);
	// The keyboard stays with the document.
	button.addEventListener('mousedown', (event) => event.preventDefault());
	button.addEventListener('click', press);
	return button;
}
