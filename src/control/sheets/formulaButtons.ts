/** The buttons before the formula field. */

import { _ } from '../../core/translate';
import type { ToolButtonJSON } from '../toolButtons/toolButton';

/**
 * Both lists below share this one object. Its label is translated once, when the module loads, and
 * `FormulaBar` enables or disables it by this id.
 */
const functionButton: ToolButtonJSON = {
	id: 'functiondialog',
	type: 'toolitem',
	text: _('Function Wizard'),
	command: '.vyx:FunctionDialog',
	readOnlyDisabled: true,
	accessibility: { focusBack: true, combination: 'ZF' },
};

/** Phones have the others elsewhere. */
export function formulaButtons(isWriting: boolean): ToolButtonJSON[] {
	// The bar's later orders for the other ids then do nothing, as it skips ids it wasn't given.
	if (window.mode.isSmallScreenDevice()) return [functionButton];
	// `isWriting` only sets the start: with true, Accept and Cancel show and Formula is hidden;
	// `onCaret` swaps them afterwards.
	return [
		functionButton,
		{
			id: 'AutoSumMenu:AutoSumMenu',
			type: 'menubutton',
			class: 'AutoSumMenu',
			noLabel: true,
			text: _('Select Function'),
			command: '.vyx:AutoSumMenu',
			readOnlyDisabled: true,
			accessibility: { focusBack: true, combination: 'AS' },
		},
		{
			id: 'startformula',
			type: 'customtoolitem',
			text: _('Formula'),
			visible: !isWriting,
			readOnlyDisabled: true,
		},
		{ id: 'acceptformula', type: 'customtoolitem', text: _('Accept'), visible: isWriting },
		{
			id: 'cancelformula',
			type: 'customtoolitem',
			text: _('Cancel'),
			visible: isWriting,
		},
	];
}
