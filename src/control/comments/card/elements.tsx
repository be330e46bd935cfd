/** The elements of a card. What they do lies beside this file. */

import { _VYX } from '../../../app/commandTexts/commandLabel';
import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import { h } from '../../../dom/markup';
import { createAvatar } from '../../header/avatar';
import type { Comment } from '../Comment';

/**
 * What makeCard builds for the rest of the card: updateContent fills the texts, updateBoxes shows
 * one box at most, and the keys find their way by the same elements. Both boxes are there from the
 * start and only change their hidden flag.
 */
export interface CardElements {
	container: HTMLElement;
	author: HTMLElement;
	date: HTMLElement;
	caption: HTMLElement;
	/** What the comment says. */
	text: HTMLElement;
	state: HTMLElement;
	/** Accept and reject a recorded change. */
	changeTools: HTMLElement;
	/** Only on the own ones. */
	editButton: HTMLElement;
	menuButton: HTMLElement;
	editBox: HTMLElement;
	editText: HTMLElement;
	saveButton: HTMLElement;
	cancelButton: HTMLElement;
	replyBox: HTMLElement;
	replyText: HTMLElement;
	/** Their ids begin so, and end in the comment's. */
	named: [id: string, element: HTMLElement][];
}

/**
 * Lays out the card by whether its record has a tracked change at this moment; updateContent
 * doesn't move the tools later. Texts and ids stay empty until it runs.
 */
export function makeCard(card: Comment): CardElements {
	const { trackchange } = card.data;
	const author = <div class="vexa-annotation-content-author" />;
	const date = <div class="vexa-annotation-date" />;
	// Only a recorded change puts it into the card. For other comments it stays outside the page,
	// yet updateContent fills it all the same, so it must exist.
	const caption = <div class="vexa-annotation-caption" />;
	const text = <div class="vexa-annotation-content" dir="auto" tabindex={0} />;
	const state = <div class="vexa-annotation-state" />;
	const editButton = makeTool('vexa-annotation-menu-edit', _('Edit comment'), 'lc_editannotation.svg', () =>
		card.list.modify(card),
	);
	const menuButton = makeTool('vexa-annotation-menu', _('Open menu'), 'lc_menuoverflow.svg', () =>
		card.openContextMenu(),
	);
	menuButton.ariaHasPopup = 'menu';
	const tools = (
		<div class="vexa-annotation-tools">
			{editButton}
			{menuButton}
		</div>
	);
	// Built for every card, but only a recorded change has them in its header; edit and menu then
	// move down beside the caption.
	const changeTools = makeChangeTools(card);
	const edit = makeBox(card, _('Edit comment'), _('Save'));
	const reply = makeBox(card, _('Reply comment'), _('Reply'));
	const container = (
		<article class="vexa-annotation" aria-roledescription={_('comment')}>
			<div class="vexa-annotation-header">
				{makeFace(card)}
				<div class="vexa-annotation-author">
					{author}
					{date}
				</div>
				{trackchange ? changeTools : tools}
			</div>
			{trackchange && (
				<div class="vexa-annotation-change">
					{caption}
					{tools}
				</div>
			)}
			{text}
			{state}
			{edit.box}
			{reply.box}
		</article>
	);
	// What is dragged elsewhere is what people have written, without names and dates.
	app.QFUtil.dragSelectionOnly(container, '.vexa-annotation-content');
	container.addEventListener('click', () => card.list.click(card));
	container.addEventListener('keydown', (event) => card.onCommentKeyDown(event));
	// onCommentKeyDown stops the press on its way up. The release must stop here too, or listeners
	// further out would get half a key.
	container.addEventListener('keyup', (event) => event.stopPropagation());
	container.addEventListener('focusout', (event) => card.onFocusOut(event));
	// Coming back turns "Saved" into "Save" again, because updateBoxes asks whether the focus is
	// in the card.
	container.addEventListener('focusin', () => card.draft && card.updateBoxes());
	return {
		container,
		author,
		date,
		caption,
		text,
		state,
		changeTools,
		editButton,
		menuButton,
		editBox: edit.box,
		editText: edit.text,
		saveButton: edit.post,
		cancelButton: edit.cancel,
		replyBox: reply.box,
		replyText: reply.text,
		named: [
			['comment-container-', container],
			['annotation-content-author-', author],
			['annotation-caption-', caption],
			['annotation-content-area-', text],
			['annotation-modify-textarea-', edit.text],
			['annotation-save-', edit.post],
			['annotation-cancel-', edit.cancel],
			['annotation-reply-textarea-', reply.text],
			['annotation-reply-', reply.post],
			['annotation-cancel-reply-', reply.cancel],
		],
	};
}

/** A comment has its id from the server's answer on. */
export function nameElements({ named, container }: CardElements, id: string): void {
	// For the id 7 the text becomes annotation-content-area-7. The three names below must match
	// the beginnings in makeCard, or the labels point to nothing.
	for (const [name, element] of named) element.id = name + id;
	const [author, ...words] = ['content-author', 'caption', 'content-area'].map(
		(name) => `annotation-${name}-${id}`,
	);
	container.setAttribute('aria-labelledby', author);
	// The buttons are called the same on every card, so author, caption and text tell them apart.
	for (const button of container.querySelectorAll('.vexa-annotation-tools button')) {
		button.setAttribute('aria-describedby', [author, ...words].join(' '));
	}
}

/** Whose comments they stand beside. */
const faces = new WeakMap<HTMLElement, Comment>();

/** The author's, or the one picture that the host has for all comments. */
export function makeFace(card: Comment, known?: HTMLElement): HTMLElement {
	const { author } = card.data;
	const viewId = app.map.getViewId(author);
	const ofAll = app.map.wopi.CommentAvatarUrl;
	// They may be here with several views, of which some have no picture.
	const picture = ofAll ? { avatar: ofAll } : app.map._viewInfoByUserName.get(author)?.userextrainfo;
	const face = createAvatar(known, viewId, author, picture, card.authorColor());
	// Lets updateFaces get from the element to its comment. The map holds the element weakly, so
	// it doesn't keep a face in memory that is gone from the page.
	faces.set(face, card);
	return face;
}

export function updateFaces(): void {
	for (const face of document.querySelectorAll<HTMLElement>('#document-container .user-avatar')) {
		// Avatars that makeFace didn't draw have no comment here and stay as they are.
		const card = faces.get(face);
		if (card) makeFace(card, face);
	}
}

function makeChangeTools(card: Comment): HTMLElement {
	// A click made by the keyboard has a detail of 0, so the last argument tells the list whether
	// a key was used.
	const settle = (accepts: boolean) => (event: MouseEvent) =>
		card.list.settleChange(card, accepts, event.detail === 0);
	const accept = makeTool(
		'vexa-redline-accept-button',
		_('Accept change'),
		'lc_acceptchanges.svg',
		settle(true),
	);
	const reject = makeTool(
		'vexa-redline-reject-button',
		_('Reject change'),
		'lc_rejecttrackedchange.svg',
		settle(false),
	);
	// Takes the place of the tooltip from makeTool; the aria-label keeps the words given above.
	accept.title = _VYX('.vyx:AcceptTrackedChange', 'text');
	reject.title = _VYX('.vyx:RejectTrackedChange', 'text');
	return (
		<div class="vexa-annotation-tools">
			{accept}
			{reject}
		</div>
	);
}

function makeTool(
	className: string,
	label: string,
	iconName: string,
	run: (event: MouseEvent) => void,
): HTMLElement {
	const icon = (<img alt="" />) as HTMLImageElement;
	app.QFUtil.setImage(icon, iconName, app.map);
	return (
		<button type="button" class={className} aria-label={label} title={label} onClick={run}>
			{icon}
		</button>
	);
}

interface Box {
	box: HTMLElement;
	text: HTMLElement;
	cancel: HTMLElement;
	post: HTMLElement;
}

/**
 * The buttons act on the card's draft and not on this box, so they rely on only one box being open
 * at a time.
 */
function makeBox(card: Comment, label: string, posting: string): Box {
	const text = <div class="vexa-annotation-textarea" dir="auto" contenteditable="true" />;
	text.tabIndex = 0;
	text.role = 'textbox';
	text.ariaMultiLine = 'true';
	text.ariaLabel = label;
	text.addEventListener('paste', app.QFUtil.onPastePlainText);
	const cancel = makeButton(_('Cancel'), 'button', () => card.cancelEdit());
	const post = makeButton(posting, 'submit', () => card.saveText());
	// Cancel must stay the first button, as showHint reads its label from there. The status line
	// is where that hint appears.
	const box = (
		<div class="vexa-annotation-edit" hidden>
			{text}
			<small>{_('Press Ctrl + Enter to post')}</small>
			<small role="status" />
			<div class="annotation-btns-container">
				{cancel}
				{post}
			</div>
		</div>
	);
	return { box, text, cancel, post };
}

/** A press on it leaves the focus in the text. */
function makeButton(label: string, type: 'button' | 'submit', run: () => void): HTMLElement {
	return (
		<button type={type} class="ui-pushbutton" onMouseDown={(event) => event.preventDefault()} onClick={run}>
			{label}
		</button>
	);
}
