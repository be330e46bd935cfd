/**
 * The loading overlay over the document area, for as long as there is no document. It shows only when
 * things are slow: the spinner after half a second, the bar after two. The document view owns it.
 */

import { cssURL } from '../../app/icons/forcedColors';
import { QFUtil } from '../../app/QFUtil';
import { util } from '../../app/state/util';
import { app } from '../../core/app';
import { DomEvent } from '../../dom/DomEvent';
import { DomUtil } from '../../dom/DomUtil';
import type { Point } from '../../geometry/Point';
import type { DocumentView } from '../../map/DocumentView';
import { Layer } from '../Layer';
import './ProgressOverlay.css';

/** Degrees for each tick of the spinner. */
const SPINNER_SPEED = 30;
const STEP_MS = 500;

export class ProgressOverlay extends Layer {
	/** The id of a forced progress, which ends only with its own id. The document view writes it. */
	forceid?: string;

	private readonly _container = DomUtil.create('div', 'tarnel-progress-layer');
	private readonly _canvas = document.createElement('canvas');
	private readonly _label = DomUtil.create('div', 'tarnel-progress-label');
	private readonly _progress = DomUtil.create('div', 'tarnel-progress');
	private readonly _bar = document.createElement('span');
	private readonly _value = document.createElement('span');
	private _percent = 0;
	private _stepTimer?: number;
	private _spinner?: number;

	/** `size`: the overlay's width, and the line height of the percentage. */
	constructor(size: Point) {
		super();
		this._container.style.width = `${size.x}px`;
		DomEvent.disableScrollPropagation(this._container);

		const spinner = DomUtil.create('div', 'tarnel-progress-spinner');
		this._canvas.className = 'tarnel-progress-spinner-canvas';
		spinner.append(this._canvas);
		if (window.logoURL && window.logoURL !== 'none') {
			spinner.style.setProperty('--spinner-logo', cssURL(window.logoURL));
			this._canvas.style.opacity = '0';
		}

		const product = DomUtil.create('div', 'tarnel-progress-label brand-label');
		product.textContent = util.getProductName();

		this._value.style.lineHeight = `${size.y}px`;
		this._bar.append(this._value);
		this._progress.append(this._bar);
		DomEvent.disableClickPropagation(this._progress);

		this._container.append(spinner, product, this._label, this._progress);
	}

	/** It manages its own elements and is never added as a layer. */
	onAdd(): void {}
	onRemove(): void {}

	/** Starts from the beginning with this label; `bar` says whether the bar may show. */
	delayedStart(_map: DocumentView, label: string, bar: boolean): void {
		this.setLabel(label);
		this.setBar(false);
		this.setValue(0);
		this.shutdownTimer();
		let step = 0;
		this._stepTimer = app.timerRegistry.setInterval(
			'progress-overlay',
			() => {
				step++;
				if (step === 1) this.showSpinner();
				else if (step === 4 && this._percent < 80) this.setBar(bar);
				else if (step === 6) this.setBar(bar);
			},
			STEP_MS,
		);
	}

	end(): void {
		this.shutdownTimer();
		this.hideSpinner();
	}

	setLabel(label: string): void {
		if (this._label.textContent !== label) this._label.textContent = label;
	}

	/** Hidden, the bar keeps its place. */
	setBar(bar: boolean): void {
		this._progress.style.visibility = bar ? 'visible' : 'hidden';
	}

	setValue(percent: number): void {
		this._percent = percent;
		this._bar.style.width = `${percent}%`;
		this._value.textContent = `${percent}%`;
	}

	showSpinner(): void {
		document.getElementById('document-container')?.append(this._container);
		clearInterval(this._spinner);
		this._spinner = QFUtil.startSpinner(this._canvas, SPINNER_SPEED);
	}

	hideSpinner(): void {
		this._container.remove();
	}

	shutdownTimer(): void {
		app.timerRegistry.clearInterval(this._stepTimer);
		clearInterval(this._spinner);
	}
}
