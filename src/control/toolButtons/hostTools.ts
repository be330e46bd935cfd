/** The buttons that the page around the editor has put into its bars. */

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
