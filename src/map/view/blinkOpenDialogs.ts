/** Reminds of the dialogs that keep the document from being worked in. */

/** Milliseconds */
const BLINK_TIME = 600;

export function blinkOpenDialogs(): void {
	for (const dialog of document.querySelectorAll('.qfkdialog_container')) {
		dialog.classList.add('qfkblink');
		setTimeout(() => dialog.classList.remove('qfkblink'), BLINK_TIME);
	}
}
