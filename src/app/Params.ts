/** What the page that frames the editor offers, as it says in the editor's address; `K.Params`. */
export const Params = {
	/** The older versions of the file. */
	get revHistoryEnabled(): boolean {
		return isOn('revisionhistory');
	},
	/** A way out of the document. */
	get closeButtonEnabled(): boolean {
		return isOn('closebutton');
	},
};

function isOn(name: string): boolean {
	return ['true', '1'].includes(window.vexaParams.get(name));
}
