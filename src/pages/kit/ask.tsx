/** A question before something is gone for good. */

import { _ } from '../../core/translate';
import { h } from '../../dom/markup';
import './ask.css';

/**
 * Only OK gives true. Cancel has no value and Escape submits nothing, so `returnValue` is not "ok"
 * after either.
 */
export function ask(question: string): Promise<boolean> {
	const dialog = (
		<dialog class="question" aria-label={question}>
			<p>{question}</p>
			<form method="dialog">
				<button type="submit">{_('Cancel')}</button>
				<button type="submit" class="danger" value="ok">
					{_('OK')}
				</button>
			</form>
		</dialog>
	) as HTMLDialogElement;
	document.body.append(dialog);
	dialog.showModal();
	return new Promise((resolve) =>
		dialog.addEventListener('close', () => {
			// Each question makes its own dialog, so an answered one must not stay in the page.
			dialog.remove();
			resolve(dialog.returnValue === 'ok');
		}),
	);
}
