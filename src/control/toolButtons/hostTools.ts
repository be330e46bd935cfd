/** The page around the editor can put buttons into its bars, take some out and disable others. */

import { app } from '../../core/app';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import type { HostButton } from '../../protocol/windowMessages/hostMessages';

/** Begins the commands of those that only tell the host of a click. */
const HOST = 'hostbutton-';

/** Without a picture or a command, its text has to do. */
export function describeHostButton({ id, hint, label, imgurl, vyxCommand }: HostButton): WidgetJSON {
	const hasPicture = Boolean(imgurl || vyxCommand);
	return {
		id,
		type: 'toolitem',
		command: vyxCommand ?? HOST + id,
		text: hint || label || id,
		image: imgurl || (hasPicture ? undefined : ''),
		noLabel: hasPicture,
		inlineLabel: !hasPicture,
	};
}

/** True when the command is that of a host's button. */
export function tellHost(command: string): boolean {
	if (!command.startsWith(HOST)) return false;
	app.map.fire('postMessage', { msgId: 'Clicked_Button', args: { Id: command.slice(HOST.length) } });
	return true;
}

/** Without what the host page has taken out. Hidden buttons stay: they may be shown again. */
export function cleanOpts(items: WidgetJSON[]): WidgetJSON[] {
	const ui = app.map.uiManager;
	return items
		.filter(({ type, command }) => type && ui.isCommandVisible(command ?? ''))
		.map((item) => {
			const { id = '', children } = item;
			const cleaned = { ...item };
			if (!ui.isButtonVisible(id)) cleaned.visible = false;
			if (!ui.isButtonEnabled(id)) cleaned.enabled = false;
			if (children) cleaned.children = cleanOpts(children);
			return cleaned;
		});
}
