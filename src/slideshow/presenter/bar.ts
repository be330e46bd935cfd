/** The buttons over the slides. They come with the pointer or the Tab key, and go when nobody needs them. */

import { Tooltip } from '../../control/tooltips/Tooltip';
import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { DomUtil } from '../../dom/DomUtil';
import { exchangeMonitors } from '../../protocol/slides/show';
import type { SlideShowPresenter } from './SlideShowPresenter';
import './bar.css';

/** Milliseconds for which the buttons stay after the pointer has last moved. */
const SHOWN_TIME = 3000;

export const bar = {
	/** With `showSwitchMonitors`, desktop apps can have the show on another display. */
	_createSlideNav(this: SlideShowPresenter, container: HTMLElement, showSwitchMonitors: boolean): void {
		const nav = DomUtil.create('div', 'slideshow-nav-container', container);
		this._slideNavContainer = nav;
		nav.tabIndex = -1;
		nav.role = 'group';
		nav.ariaLabel = _('Slide Show Controls');
		const add = this._addNavButton.bind(this);
		add('endshow', 'left-img', 'slideshow-exit.svg', _('End Show'), (event) => {
			event.stopPropagation();
			this.endPresentation(true);
		});
		const step = (isForward: boolean) => (event: MouseEvent) => this._onPrevNextSlide(event, isForward);
		this._prevButton = add('previous', 'left-img', 'slideshow-slidePrevious.svg', _('Previous'), step(false));
		this._nextButton = add('next', 'right-img', 'slideshow-slideNext.svg', _('Next'), step(true));
		const skip = add('disableanimation', '', 'slideshow-transition.svg', '', () => {
			this._announce(skip);
			this._navigateSkipTransition = !this._navigateSkipTransition;
			this._labelSkipButton(skip);
		});
		this._labelSkipButton(skip);
		if (showSwitchMonitors && window.mode.isOVDesktop()) {
			const exchange = add('exchange', 'right-img', 'slideshow-switchMonitor.svg', _('Exchange'), (event) => {
				event.stopPropagation();
				this._announce(exchange);
				window.postMobileMessage?.(exchangeMonitors);
			});
		}
		if (this._isFollower && !this._isLeader) this._addFollowButton();
		nav.addEventListener('click', ({ target }) => {
			const isDisabled = (target as Element).closest('[aria-disabled="true"]');
			if (!isDisabled && this._isFollowing) this.setFollowing(false);
		});
		this._keepWhileUsed(nav);
		this.updateControls();
		this._showSlideControls();
	},

	_addNavButton(
		this: SlideShowPresenter,
		id: string,
		look: string,
		icon: string,
		label: string,
		press: (event: MouseEvent) => void,
	): HTMLButtonElement {
		const button = DomUtil.createWithId('button', id, this._slideNavContainer!);
		button.type = 'button';
		button.className = look;
		app.QFUtil.setImage(DomUtil.create('img', '', button), icon, this._map);
		button.querySelector('img')!.alt = '';
		setLabel(button, label);
		Tooltip.attachEventListener(button, this._map);
		button.addEventListener('click', press);
		return button;
	},

	_addFollowButton(this: SlideShowPresenter): void {
		const icon = 'slideshow-followPresenter.svg';
		this._followBtn = this._addNavButton('follow', 'right-img', icon, '', (event) => {
			event.stopPropagation();
			this._announce(this._followBtn!);
			if (this._isFollowing) this.setFollowing(false);
			else this._slideShowNavigator.followLeaderSlide();
		});
		this._labelFollowButton();
	},

	_dropSlideNav(this: SlideShowPresenter): void {
		window.clearTimeout(this._slideControlsTimer);
		this._slideNavContainer = this._prevButton = this._nextButton = this._followBtn = null;
	},

	// --- What the buttons say

	_announce(this: SlideShowPresenter, button: HTMLElement): void {
		this._slideShowHandler.addA11yString(button.ariaLabel ?? '');
	},

	_labelSkipButton(this: SlideShowPresenter, button: HTMLElement): void {
		const isOn = this._navigateSkipTransition;
		button.className = `animations-img skipTransition-${isOn}`;
		setLabel(button, isOn ? _('Enable Animations') : _('Disable Animations'));
	},

	_labelFollowButton(this: SlideShowPresenter): void {
		if (!this._followBtn) return;
		this._followBtn.classList.toggle('following', this._isFollowing);
		setLabel(this._followBtn, this._isFollowing ? _('Stop Following') : _('Follow Presenter'));
	},

	/** Switches the buttons off that lead nowhere: who follows another view can't get ahead of it. */
	updateControls(this: SlideShowPresenter): void {
		const { _prevButton: previous, _nextButton: next } = this;
		if (!previous || !next) return;
		const [mayGoBack, mayGoOn] = [this._isWayOpen(false), this._isWayOpen(true)];
		this._setButtonState(previous, !mayGoBack, mayGoBack ? _('Previous') : _('You are on the first slide'));
		this._setButtonState(next, !mayGoOn, mayGoOn ? _('Next') : _('Waiting for presenter to advance'));
	},

	/** A disabled button keeps the focus, and screen readers say why it does nothing. */
	_setButtonState(this: SlideShowPresenter, button: HTMLElement, disabled: boolean, label: string): void {
		button.ariaDisabled = String(disabled);
		setLabel(button, label);
	},

	_onPrevNextSlide(this: SlideShowPresenter, event: MouseEvent, isForward: boolean): void {
		if (!this._isWayOpen(isForward)) return;
		event.stopPropagation();
		if (isForward) this._slideShowNavigator.stepOn();
		else this._slideShowNavigator.stepBack();
	},

	// --- Coming and going

	_showSlideControls(this: SlideShowPresenter, milliseconds = SHOWN_TIME): void {
		const nav = this._slideNavContainer;
		if (!nav || this._map.presenterConsole?._active) return;
		nav.classList.add('shown');
		window.clearTimeout(this._slideControlsTimer);
		this._slideControlsTimer = window.setTimeout(() => this._hideSlideControls(), milliseconds);
	},

	/** Shows the bar again after the presenter console, which may have switched the animations. */
	_bringSlideNavBack(this: SlideShowPresenter): void {
		const skip = this._slideNavContainer?.querySelector<HTMLElement>('#disableanimation');
		if (skip) this._labelSkipButton(skip);
		this._showSlideControls();
	},

	/** Hides the buttons, unless one of them has the focus. */
	_hideSlideControls(this: SlideShowPresenter): void {
		const nav = this._slideNavContainer;
		if (nav && !nav.matches(':focus-within')) nav.classList.remove('shown');
	},

	_keepWhileUsed(this: SlideShowPresenter, nav: HTMLElement): void {
		const show = () => this._showSlideControls();
		nav.addEventListener('pointerenter', () => window.clearTimeout(this._slideControlsTimer));
		nav.addEventListener('pointerleave', show);
		nav.addEventListener('focusout', show);
		// A click leaves the keys to the slides.
		nav.addEventListener('mousedown', (event) => event.preventDefault());
		const canvas = this._slideShowCanvas!;
		for (const type of ['pointermove', 'pointerdown']) canvas.addEventListener(type, show);
		// Before the browser looks for the next button: hidden ones are none.
		const onTab = ({ key }: KeyboardEvent) => key === 'Tab' && show();
		this._presenterContainer!.addEventListener('keydown', onTab, { capture: true });
	},
};

function setLabel(button: HTMLElement, label: string): void {
	button.ariaLabel = label;
	button.dataset.vexatip = label;
	// The page's tooltip doesn't reach into other windows.
	if (button.ownerDocument !== document) button.title = label;
}
