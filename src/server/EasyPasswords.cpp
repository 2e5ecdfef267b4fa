#include "server/EasyPasswords.h"

#include "core/StringExtensions.h"

#include <algorithm>
#include <cctype>
#include <set>
#include <string_view>

namespace warren {

namespace {

// Common passwords, without their digits and signs.
const std::set<std::string_view> CommonWords = {
    // Letters that are neighbours on the keyboard.
    "abc", "abcd", "abcdef", "abcdefg", "abcdefgh", "asdf", "asdfasdf", "asdfgh", "asdfghjk", "asdfghjkl", "azerty",
    "azertyuiop", "qazwsx", "qazwsxedc", "qwe", "qweasd", "qweasdzxc", "qweqwe", "qwer", "qwerasdf", "qwert", "qwerty",
    "qwertyu", "qwertyui", "qwertyuiop", "qwertz", "qwertzuiop", "zaqxsw", "zxc", "zxcvbn", "zxcvbnm", "йцукен",
    // Words that have to do with logins.
    "access", "admin", "administrator", "changeme", "computer", "guest", "internet", "letmein", "login", "master",
    "motdepasse", "nothing", "pass", "passpass", "passw", "passwd", "passwort", "password", "passwrd", "psswd",
    "psswrd", "secret", "senha", "test", "tester", "testing", "testtest", "trustno", "user", "welcome", "whatever",
    "пароль",
    // Names, and things that people like.
    "alexander", "amanda", "amongus", "andrea", "angel", "anthony", "apple", "arsenal", "babygirl", "barcelona",
    "baseball", "basketball", "batman", "benjamin", "bunny", "butterfly", "charlie", "chelsea", "chocolate", "chouchou",
    "cookie", "corvette", "daniel", "diamond", "dinosaur", "doudou", "dragon", "elephant", "estrella", "family",
    "ferrari", "flower", "football", "forever", "fortnite", "freedom", "friends", "fussball", "gabriel", "gamer",
    "gaming", "ginger", "hallo", "hallohallo", "hannah", "harrypotter", "hello", "hellohello", "hellokitty", "hockey",
    "hunter", "iloveu", "iloveyou", "jennifer", "jessica", "jonathan", "jordan", "joshua", "juventus", "killer",
    "kitty", "kittycat", "lego", "legoland", "liverpool", "loulou", "lovelove", "lovely", "loveme", "loveyou", "maggie",
    "marina", "matthew", "maverick", "mercedes", "messi", "michael", "michelle", "midnight", "minecraft", "monkey",
    "mustang", "naruto", "natasha", "nicole", "ninja", "nintendo", "patrick", "pepper", "pikachu", "playstation",
    "pokemon", "princesa", "princess", "puppy", "puppydog", "purple", "rabbit", "rabbits", "rainbow", "realmadrid",
    "robert", "roblox", "ronaldo", "samantha", "schatz", "schmetterling", "schokolade", "scooby", "shadow", "snoopy",
    "soccer", "soleil", "spiderman", "spongebob", "starwars", "summer", "sunflower", "sunshine", "superman",
    "superstar", "sweetheart", "sweety", "teamo", "tequiero", "thomas", "tigger", "tiktok", "unicorn", "vanessa",
    "victoria", "warren", "william", "winter", "woaini", "yellow", "youtube"};

std::string LettersOf(std::string_view text) {
    std::string letters = StringExtensions::ToLower(text);
    std::erase_if(letters, [](unsigned char unit) { return unit < 0x80 && !std::isalpha(unit); });
    return letters;
}

bool IsOneLetter(std::string_view letters) {
    return letters.find_first_not_of(letters.front()) == letters.npos;
}

// Whether the text consists of this word, once or several times.
bool Repeats(std::string_view letters, const std::string& word) {
    while (!word.empty() && letters.starts_with(word))
        letters.remove_prefix(word.size());
    return letters.empty();
}

} // namespace

bool IsEasyToGuess(const std::string& password, const std::string& name, const std::string& email) {
    const std::string letters = LettersOf(password);
    return letters.empty() || IsOneLetter(letters) || CommonWords.contains(letters) ||
           Repeats(letters, LettersOf(name)) || Repeats(letters, LettersOf(email)) ||
           Repeats(letters, LettersOf(std::string_view(email).substr(0, email.find('@'))));
}

} // namespace warren
