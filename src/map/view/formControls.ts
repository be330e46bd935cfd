/** Form controls of the document work as controls, or are edited as objects: the design mode. The engine decides. */

import type { DocumentView } from '../DocumentView';

const COMMAND = '.vyx:SwitchControlDesignMode';

export const formControls = {
	/** Until the engine says otherwise, they are drawn into the page. */
	isFormControlDesignMode(this: DocumentView): boolean {
		return designMode(this) ?? this.stateChangeHandler.getItemValue(COMMAND) === undefined;
	},

	/** Only a document with forms that can be edited has the choice. */
	offersFormControlDesignMode(this: DocumentView): boolean {
		return designMode(this) !== undefined;
	},

	areFormControlsObjects(this: DocumentView): boolean {
		return designMode(this) === true;
	},

	setFormControlDesignMode(this: DocumentView, on: boolean): void {
		this.sendVyxCommand(COMMAND, { SwitchControlDesignMode: { type: 'boolean', value: on } });
	},

	/** In the ribbon and the menus, or in neither. */
	showFormControlDesignModeSwitch(this: DocumentView): void {
		const { notebookbar } = this.uiManager;
		const order = this.offersFormControlDesignMode() ? 'showItem' : 'hideItem';
		notebookbar?.[order]('insert-switch-control-design-mode');
		notebookbar?.[order]('insert-designmode-break');
		this.menubar?.[order]('switchcontroldesignmode');
	},
};

/** Nothing where the view can't switch, or the engine has said nothing. */
function designMode(map: DocumentView): boolean | undefined {
	return map.stateChangeHandler.statusOf(COMMAND).isOn;
}
