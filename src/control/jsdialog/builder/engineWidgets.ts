/**
 * Widgets in the engine's panels whose colour isn't the state of a command of their own, but part of a record, or of a
 * command that their description doesn't name. They are known by their ids.
 */

import { _ } from '../../../core/translate';
import { elementIdOf } from '../../../protocol/dialogs/widgets';
import type { JSDialogBuilder } from './JSDialogBuilder';

interface EngineWidget {
	command: string;
	title: string;
	/** Where the state is the record of a gradient: what the widget shows and changes of it. */
	member?: 'startcolor' | 'endcolor';
}

const widgets = new Map<string, EngineWidget>([
	['fillgrad1', { command: '.vyx:FillGradient', title: _('Start Color'), member: 'startcolor' }],
	['fillgrad2', { command: '.vyx:FillGradient', title: _('End Color'), member: 'endcolor' }],
	['fillattr', { command: '.vyx:FillPageColor', title: _('Background Color') }],
	['fillattr2', { command: '.vyx:FillPageGradient', title: _('Start Color'), member: 'startcolor' }],
	['fillattr3', { command: '.vyx:FillPageGradient', title: _('End Color'), member: 'endcolor' }],
	['LB_SHADOW_COLOR', { command: '.vyx:FillShadowColor', title: _('Shadow Color') }],
	['LB_GLOW_COLOR', { command: '.vyx:GlowEffect', title: _('Glow Color') }],
]);

export function engineWidget(id = ''): EngineWidget | undefined {
	return widgets.get(elementIdOf(id));
}

/** Part of the builder. */
export const engineWidgets = {
	/** The colour as a number, as the engine has it for plain ones. */
	_getVyxStateForItemId(id: string | undefined, builder: JSDialogBuilder): number {
		const widget = engineWidget(id);
		const state = widget && builder.map.stateChangeHandler.getItemValue(widget.command);
		if (typeof state !== 'object' || state === null) return Number.parseInt(String(state), 10);
		const record = state as { startcolor?: string; endcolor?: string; Color?: { RGB?: string } };
		const digits = widget?.member ? record[widget.member] : record.Color?.RGB;
		return Number.parseInt(String(digits).replace('#', ''), 16);
	},

	_getTitleForControlWithId(id?: string): string | undefined {
		return engineWidget(id)?.title;
	},
};
