/*
 * Evaluates small templates and looks for the expected markup in the result, so the tracker, both
 * scanners and the writers are tested together. The table prints values in text, attributes,
 * addresses, scripts and styles, and the last test covers templates that must throw.
 */
import { expect, test } from 'vitest';
import { evaluateTemplate } from './evaluateTemplate';

/**
 * Holds letters that could end a string or an attribute or open a tag, so a row shows which of
 * them its place escapes.
 */
const v = `a'b"<&/x`;

// A page in an attribute is escaped twice: the single quote becomes `&#39;`, and then its "&"
// becomes `&amp;`.
test.each([
	['text', '<p><?= v ?></p>', '<p>a&#39;b&#34;&lt;&amp;/x</p>'],
	['as it is', '<p><?!= v ?></p>', `<p>${v}</p>`],
	['an attribute', '<p title="<?= v ?>">', `<p title="a'b&#34;&lt;&amp;/x">`],
	['an attribute without quotes', '<p title=x<?= v ?> id=a>', `<p title="xa'b&#34;&lt;&amp;/x" id=a>`],
	['an attribute that only a value makes', '<a href=<?= u ?>>', '<a href="#ZautoescZ">'],
	['behind the "?" of an address', '<a href="/a?b=<?= v ?>">', '<a href="/a?b=a%27b%22%3c%26%2fx">'],
	['an object', '<object data="<?= u ?>">', '<object data="#ZautoescZ">'],
	['a page in an attribute', '<iframe srcdoc="<?= v ?>">', '<iframe srcdoc="a&amp;#39;b&amp;#34;'],
	['a comment', 'a<!-- <?= v ?> -->b', 'ab'],
	['before a value', 'a <<?= 1 ?>', 'a &lt;1'],
	['a script', '<script>x = <?= 5 ?>;</script>', "<script>x = '5';</script>"],
	['a string of a script', '<script>x = "<?= v ?>"', '<script>x = "a\\x27b\\x22\\x3c\\x26\\/x'],
	['behind a keyword a slash begins an expression', `<script>return /'/.test(s)} var v=<?= 1 ?>;`, "v='1';"],
	['what follows a value in an expression', '<script>a = /<?= "b" ?>c/; d = <?= 1 ?>;', "a = /bc/; d = '1';"],
	['dividing', '<script>a = b / c; d = <?= 1 ?> / 2', "d = '1' / 2"],
	['the name of a style', '<style><?= "a b" ?> {', '<style>ZautoescZ {'],
	['a style', '<p style="color: <?= "red" ?>; top: <?= "a(" ?>">', 'color: red; top: ZautoescZ">'],
	['a loop', '<? for (const i of [1, 2]) { ?><b><?= i ?></b><? } ?>', '<b>1</b><b>2</b>'],
	['nothing', '[<?= nothing ?>]', '[]'],
])('values stand safely in pages of add-ons: %s', (_place, html, expected) => {
	// Looking for a part lets rows leave their markup unfinished. The scheme of `u` is none of
	// those let through, so it is replaced whole.
	expect(evaluateTemplate(html, { v, u: 'javascript:x', nothing: null })).toContain(expected);
});

test('a name that nobody has fails, and so does a template that makes no sense', () => {
	expect(() => evaluateTemplate('<?= gone ?>', {})).toThrow(ReferenceError);
	// The text behind the question mark is taken as code and doesn't parse, so building the
	// function fails before anything runs.
	expect(() => evaluateTemplate('<?xml version="1.0"?>', {})).toThrow(SyntaxError);
});
