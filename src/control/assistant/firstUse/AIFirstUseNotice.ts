/** Tells people once what the assistant is, before anything is sent to it. They can go on, not now, or turn it off. */

import { QFUtil } from '../../../app/QFUtil';
import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { generateModalId } from '../../jsdialog/host/localModals';
import { DISMISSED } from '../../modals/modals';
import { ratingLabel } from '../panel/rating';

/** Of its words. Who has agreed to older ones is asked again. */
const VERSION = 1;
/**
 * Holds the version that was agreed to, as text. Where nothing is stored, it is read as '0', which
 * is below the first version.
 */
const PREFERENCE = 'aichat.firstUseNotice';
const ID = 'ai-first-use-notice';

interface Waiting {
	onContinue(): void;
	onCancel?(): void;
}

/**
 * The one question that is open, or undefined. It is emptied before its callbacks run, so they can
 * ask again and none of them runs twice.
 */
let waiting: Waiting | undefined;

export const AIFirstUseNotice = {
	isDue(): boolean {
		// Only an explicit false switches the notice off; a setting that is not there leaves it
		// on.
		if (window.aiFirstUseNotice === false) return false;
		// The comparison is negated for the sake of unreadable values: they parse to NaN, NaN >= 1
		// is false, and so the notice is due. A stored '1' gives true, and nobody is asked again.
		return !(Number.parseInt(window.prefs.get(PREFERENCE, '0'), 10) >= VERSION);
	},

	/** One of the two runs, when the notice is gone and the focus has its place again. */
	ask(onContinue: () => void, onCancel?: () => void): void {
		// The dialog may have left the page without one of its answers. Its question is then
		// cancelled here, or it would block those that follow.
		if (waiting && !isOpen()) end()?.onCancel?.();
		// While the notice is open, a second question is cancelled at once and the first one keeps
		// its place.
		if (waiting) {
			onCancel?.();
			return;
		}
		waiting = { onContinue, onCancel };
		const { uiManager } = app.map;
		const canTurnOff = uiManager.isAIAssistantTabOffered();
		const widgets = describe(canTurnOff);
		const json = uiManager._modalDialogJSON(
			ID,
			_('Using AI for the First Time'),
			true,
			widgets,
			`${ID}-continue`,
		);
		// Continue and Turn Off store the answer. Cancel and dismissal do not, so the notice stays
		// due and comes again with the next use.
		uiManager.showModal(json, [
			{ id: `${ID}-continue`, func: () => close(({ onContinue: go }) => remember(go)) },
			{ id: `${ID}-cancel`, func: cancel },
			{ id: `${ID}-turn-off`, func: turnOff },
			{ id: DISMISSED, func: cancel },
		]);
		// Collects the ids of the texts in reading order, also from within containers, so that a
		// screen reader can read the whole notice as the description of the form.
		const texts = widgets.flatMap(function idsIn({ id, type, children = [] }: WidgetJSON): string[] {
			return type === 'fixedtext' ? [id!] : children.flatMap(idsIn);
		});
		const form = document.getElementById(generateModalId(ID))?.querySelector('form');
		form?.setAttribute('aria-describedby', texts.join(' '));
	},
};

function isOpen(): boolean {
	return document.getElementById(generateModalId(ID)) !== null;
}

function end(): Waiting | undefined {
	const ended = waiting;
	waiting = undefined;
	return ended;
}

/**
 * The question is taken out first: if closing leads to a second call, that one finds nothing and
 * runs nothing. The callback waits for a layouting task, after the dialog has been closed.
 */
function close(then: (ended: Waiting) => void): void {
	const ended = end();
	app.map.uiManager.closeModal(generateModalId(ID));
	if (ended) app.layoutingService.appendLayoutingTask(() => then(ended));
}

function cancel(): void {
	close(({ onCancel }) => onCancel?.());
}

/**
 * Turning off is an answer as well and is remembered, while the action that led here is cancelled.
 * That happens before the assistant is switched off.
 */
function turnOff(): void {
	close(({ onCancel }) => {
		remember(() => onCancel?.());
		app.map.uiManager.setAIAssistantTurnedOff(true);
	});
}

/** The next document must know it already. */
function remember(then: () => void): void {
	// Stored and sent before the callback runs, so the answer is kept whatever the callback does.
	window.prefs.set(PREFERENCE, String(VERSION));
	window.prefs.sendPendingBrowserSettingsUpdate();
	then();
}

/**
 * Builds the widgets from top to bottom: introduction, data, marking, ratings, turning off,
 * buttons. The ids of the buttons must match those that ask() gives its handlers, such as
 * 'ai-first-use-notice-continue'.
 */
function describe(canTurnOff: boolean): WidgetJSON[] {
	const text = (name: string, ...sentences: string[]): WidgetJSON => ({
		id: `${ID}-${name}`,
		type: 'fixedtext',
		text: sentences.join(' '),
	});
	const button = (name: string, label: string, isDefault = false): WidgetJSON => ({
		id: `${ID}-${name}`,
		type: 'pushbutton',
		text: label,
		has_default: isDefault,
	});
	const { aiModelName: model } = app.map;
	const data = model
		? _('What you type and the content you select are sent to the AI model {0}.').replace('{0}', () => model)
		: _('What you type and the content you select are sent to an AI model.');
	const ratings = {
		A: _('Green ({0}): an open model on a self-hosted server'),
		B: _('Orange ({0}): an open model from an online service'),
		C: _('Red ({0}): a closed model'),
		U: _('Gray ({0}): the model is not known'),
	};
	const widgets: WidgetJSON[] = [
		text(
			'intro',
			_('You are about to use an artificial intelligence (AI) feature for the first time.'),
			_('The AI Assistant is an AI system, not a person.'),
		),
		text('data', data, _('Its answers can be wrong, so check them before you use them.')),
		{
			id: `${ID}-marking-row`,
			type: 'container',
			children: [
				{
					id: `${ID}-icon`,
					type: 'image',
					image: QFUtil.getImageURL('lc_aichat_sparkle.svg'),
					text: '',
				},
				text('marking', _('The AI Assistant and every answer it writes are marked with a sparkle icon.')),
			],
		},
	];
	if (window.aiEthicalRatingMessage !== false) {
		// The letters keep the order in which they are written above, and A becomes the id
		// 'ai-first-use-notice-rating-a'.
		const lines = Object.entries(ratings).map(([letter, line]) =>
			text(
				`rating-${letter.toLowerCase()}`,
				line.replace('{0}', () => ratingLabel(letter)),
			),
		);
		widgets.push(text('rating', _('In the AI Assistant, a colored dot rates the AI model in use:')), {
			id: `${ID}-ratings`,
			type: 'container',
			vertical: true,
			children: lines,
		});
	}
	if (canTurnOff) {
		widgets.push(
			text(
				'turn-off-text',
				_('If you do not want to use AI, select Turn Off AI Assistant.'),
				_('You can turn it on again at any time in the AI Assistant tab.'),
			),
		);
	}
	const answers = [button('cancel', _('Cancel')), button('continue', _('Continue'), true)];
	// Put in front, so the row reads Turn Off, Cancel, Continue.
	if (canTurnOff) answers.unshift(button('turn-off', _('Turn Off AI Assistant')));
	widgets.push({ id: `${ID}-buttons`, type: 'buttonbox', layoutstyle: 'end', children: answers });
	return widgets;
}
