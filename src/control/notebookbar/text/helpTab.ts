/** What explains the editor, and what tells its makers how it does. */

import { _VYX } from '../../../app/commandTexts/commandLabel';
import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { canRun } from '../../menubar/choices';
import { bigAction, commandItems, separator, stayingTip, toolbox, when } from '../ribbonItems';
import { keyTip } from '../ribbonTab';

/**
 * Builds the widget list of the help tab from what the session offers at the moment of the call.
 * The flags are read first, from window and the map, and the list is then assembled in display
 * order. Optional entries go through when, which takes a condition and the widgets that hang on
 * it. The server audit and the two validation buttons can also sit in the list while hidden,
 * through their visible flag. The caller can leave out one entry by name, 'server-audit'; other
 * names in hiddenItems change nothing here.
 */
export function helpTab(hiddenItems: string[] = []): WidgetJSON[] {
	const { big } = commandItems('text');
	const { map } = app;
	// Either source is enough for the Latest Updates button. window.detect is called only when
	// enableWelcomeMessage is falsy.
	const hasUpdates = window.enableWelcomeMessage || window.detect(window.features.welcomeSlideshow);
	const readsOut = window.enableAccessibility && map.screenReading.isOfferedFor(map.getDocType());
	const checks = map.isText();
	// Used twice below, as tooltip and as aria description, so both say the same.
	const readingHint = _('Lets a screen reader follow the cursor and read the document');
	const hasAudit = map.serverAuditDialog !== undefined;
	// Turned into the string 'true' or 'false' for the two validation buttons, while hasAudit is
	// passed on as a boolean.
	const isDebugging = map._debug.debugOn;
	// One of readsOut and checks is enough for the accessibility separator, so a text without
	// screen reading still gets a divider before its check button.
	return [
		...when(
			canRun('onboardingtour'),
			toolbox(
				bigAction('onboardingtour', _('Show Tour'), stayingTip('ST'), { icon: 'lc_onboardingtour.svg' }),
			),
		),
		...when(
			canRun('online-help'),
			toolbox(big('online-help', 'OnlineHelp', stayingTip('H'), { text: _('User Manual') })),
			separator('help-keyboardshortcuts'),
		),
		...when(
			canRun('keyboard-shortcuts'),
			toolbox(
				big('keyboard-shortcuts', 'KeyboardShortcuts', stayingTip('SH'), { text: _('Keyboard Shortcuts') }),
			),
			separator('help-forum'),
		),
		...when(canRun('forum'), toolbox(big('forum', 'ForumHelp', keyTip('C'), { text: _('Forum') }))),
		...when(
			canRun('report-an-issue'),
			toolbox(big('report-an-issue', 'ReportIssue', keyTip('K'), { text: _('Report an Issue') })),
		),
		...when(
			hasUpdates,
			toolbox(big('latestupdates', 'LatestUpdates', keyTip('LU'), { text: _('Latest Updates') })),
		),
		...when(map.feedback, toolbox(big('feedback', 'Feedback', keyTip('SF'), { text: _('Send Feedback') }))),
		...when(
			!hiddenItems.includes('server-audit'),
			{ ...separator('help-serveraudit'), visible: hasAudit },
			bigAction('server-audit', _('Server Audit'), stayingTip('SA'), {
				command: 'serveraudit',
				visible: hasAudit,
			}),
		),
		...when(readsOut || checks, separator('help-accessibility')),
		...when(
			readsOut,
			bigAction('togglea11ystate', _('Screen Reading'), keyTip('SR'), {
				tooltip: readingHint,
				aria: { description: readingHint },
			}),
		),
		...when(checks, accessibilityCheck('accessibility-check', stayingTip('A'))),
		bigAction('validatesidebara11y', _('Validate Sidebar'), keyTip('VS'), { visible: String(isDebugging) }),
		bigAction('validatedialogsa11y', _('Validate Dialog'), keyTip('VD'), { visible: String(isDebugging) }),
		...when(
			document.getElementById('about-dialog'),
			separator('help-about'),
			toolbox(big('about', 'About', stayingTip('W'), { text: _('About') })),
		),
	];
}

/** The button for the deck that lists what keeps readers out of the document. */
export function accessibilityCheck(id: string, accessibility: WidgetJSON['accessibility']): WidgetJSON {
	// The id comes from the caller because the help and review tabs both show this button and need
	// distinct ids.
	return {
		id,
		type: 'bigtoolitem',
		class: 'vyxAccessibilityCheck',
		command: '.vyx:SidebarDeck.A11yCheckDeck',
		text: _VYX('.vyx:AccessibilityCheck', 'text', true),
		accessibility,
	};
}
