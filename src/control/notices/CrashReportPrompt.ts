/**
 * After a crash, the Windows app has a report of it. This asks its user, once a page, whether to send that to the
 * developers or to keep a copy.
 */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import { generateModalId } from '../jsdialog/host/localModals';
import { DISMISSED } from '../modals/modals';

/** What the app answers. */
interface CrashReportStatus {
	/** There is a report of the last run. */
	pending?: boolean;
	/** When the app closed, as people read it. */
	time?: string;
	/**
	 * Without it the prompt has no Send button, and its text speaks of saving only.
	 */
	canSend?: boolean;
}

const ID = 'crash-report';
/**
 * The constants take their ids by position, so both lists must keep the same order.
 */
const [MESSAGE, DONT_ASK, CLOSE, SAVE, SEND] = ['message', 'dontask', 'close', 'save', 'send'].map(
	(name) => `${ID}-${name}`,
);

/**
 * Lives as long as the module and is never reset.
 */
let asked = false;

export const CrashReportPrompt = {
	check(map: DocumentView): void {
		// The conditions come before the flag is set, so a check outside the Windows app doesn't
		// use up the question.
		if (asked || !window.ThisIsTheWindowsApp || !window.postMobileCall) return;
		// Set before the answer arrives: a second check meanwhile asks nothing, and neither does
		// one after a failed request.
		asked = true;
		call('crashReportStatus')
			.then((status) => {
				if ((status as CrashReportStatus | undefined)?.pending) showPrompt(map, status as CrashReportStatus);
			})
			.catch(app.console.error);
	},
};

/**
 * Makes a promise of whatever comes back, also of a plain value or of undefined when the app has
 * no such function.
 */
const call = (request: string): Promise<unknown> => Promise.resolve(window.postMobileCall?.(request));

function showPrompt({ uiManager }: DocumentView, { time = '', canSend }: CrashReportStatus): void {
	let isLastTime = false;
	// Tells the app that the user has decided. It reads the checkbox's state when it runs, not
	// when the prompt opens.
	const finish = () => window.postMobileMessage?.(isLastTime ? 'crashReportDone dontask' : 'crashReportDone');
	const close = () => uiManager.closeModal(generateModalId(ID));
	const tell = (name: string, title: string, ...lines: string[]) =>
		uiManager.showInfoModal(`${ID}-${name}`, title, lines[0], lines[1], _('OK'));

	// The prompt stays open until there is a path, so that the user can still send the report or
	// try again.
	const save = async () => {
		const path = await call('crashReportSave');
		// The user has thought better of it.
		if (!path) return;
		close();
		finish();
		// The path goes in through a function because `replace` gives `$` a meaning in a string:
		// `a$$b` would become `a$b`.
		tell(
			'saved',
			_('Crash report saved'),
			_('The crash report was saved to %1.').replace('%1', () => String(path)),
		);
	};
	// Closes first, so the button can't be pressed twice. A failed request is logged and ends in
	// the dialog for a report not sent; the app hears that the prompt is finished either way, but
	// only after the request has settled.
	const send = async () => {
		close();
		const answer = await call('crashReportSend').catch(app.console.error);
		const { sent, result } = (answer ?? {}) as { sent?: boolean; result?: string };
		finish();
		if (sent) {
			const thanks = _('Thank you. If you contact your support about this crash, give them this crash ID:');
			tell('sent', _('Crash report sent'), thanks, result ?? '');
		} else tell('failed', _('Crash report not sent'), result ?? '');
	};

	const title = _('%1 closed unexpectedly').replace('%1', () => app.util.getProductName());
	// Where sending isn't possible, an empty container takes the third place in the row, and the
	// last argument names the save button instead.
	const json = uiManager._modalDialogJSON(
		ID,
		title,
		true,
		[
			{ id: MESSAGE, type: 'fixedtext', text: `${whatHappened(time)} ${whatToDo(canSend)}` },
			{ id: DONT_ASK, type: 'checkbox', text: _('Do not ask again'), checked: false },
			{
				id: '',
				type: 'buttonbox',
				vertical: false,
				layoutstyle: 'end',
				children: [
					button(CLOSE, _("Don't Send")),
					button(SAVE, _('Save a Copy...')),
					canSend ? { ...button(SEND, _('Send')), has_default: true } : { id: '', type: 'container' },
				],
			},
		],
		canSend ? SEND : SAVE,
	);
	// Closing, dismissing and "Don't Send" come to the same: the app is told, and no report goes
	// out.
	uiManager.showModal(
		json,
		[
			{
				id: DONT_ASK,
				type: 'change',
				func: (_type, _event, _box, isTicked) => {
					// Accepts the boolean and the string 'true' alike.
					isLastTime = String(isTicked) === 'true';
				},
			},
			{ id: CLOSE, func: finish },
			{ id: DISMISSED, func: finish },
			{ id: SAVE, func: () => void save().catch(app.console.error) },
			{ id: SEND, func: () => void send() },
		],
		CLOSE,
	);
}

const button = (id: string, text: string): WidgetJSON => ({ id, type: 'pushbutton', text });

const whatHappened = (time: string) => _('The app closed unexpectedly on %1.').replace('%1', () => time);

function whatToDo(canSend?: boolean): string {
	return canSend
		? _(
				'A crash report was saved. You can help to fix the problem by sending it to the developers, or save a copy and give it to your support contact.',
			)
		: _(
				'A crash report was saved. You can help to fix the problem by saving a copy and giving it to your support contact.',
			);
}
