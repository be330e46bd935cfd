import './SecurityLabelBanner.css';

/** The line over the document that says how confidential it is. */
export class SecurityLabelBanner {
	private readonly _element = document.createElement('div');

	constructor() {
		this._element.id = 'security-label-banner';
		this._element.role = 'status';
		document.getElementById('main-document-content')?.before(this._element);
	}

	/** An empty marking hides it. */
	update(marking: string): void {
		this._element.textContent = marking;
		this._element.hidden = !marking;
	}
}
